/*
 * Defines the German and English messages about adding a term to pseudonymization, rejecting a
 * replacement and reporting a missed one. Both languages hold the same keys, and `{term}` occurs
 * in the same messages of both, so a new key or placeholder belongs in both blocks. The
 * declaration at the end derives the types from this object.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'privacy.addDone': '„{term}“ wird ab sofort ersetzt',
    'privacy.addExists': '„{term}“ steht schon bei den eigenen Begriffen und wird ersetzt',
    'privacy.addFailed': 'Begriff konnte nicht hinzugefügt werden',
    'privacy.addOff':
      '„{term}“ steht bei den eigenen Begriffen. Ersetzt wird erst, wenn die Pseudonymisierung an ist.',
    'privacy.missedDone': 'Danke, die Meldung ist angekommen',
    'privacy.missedMenu': 'Das hätte erkannt werden müssen',
    'privacy.rejectDone': '„{term}“ wird nicht mehr ersetzt',
    'privacy.rejectDoneShared': '„{term}“ wird nicht mehr ersetzt, danke fürs Teilen des Beispiels',
    'privacy.rejectFailed': 'Konnte nicht gespeichert werden',
    'privacy.shareOrgOff': 'Teilen ist in dieser Organisation ausgeschaltet. Es wurde nichts gespeichert.',
    'privacy.undo': 'Rückgängig',
  },
  en: {
    'privacy.addDone': '“{term}” is replaced from now on',
    'privacy.addExists': '“{term}” is already in your own terms and is replaced',
    'privacy.addFailed': 'Could not add the term',
    'privacy.addOff': '“{term}” is in your own terms. It is replaced once pseudonymization is on.',
    'privacy.missedDone': 'Thanks, your report was received',
    'privacy.missedMenu': 'This should have been detected',
    'privacy.rejectDone': '“{term}” is no longer replaced',
    'privacy.rejectDoneShared': '“{term}” is no longer replaced, thanks for sharing the example',
    'privacy.rejectFailed': 'Could not be saved',
    'privacy.shareOrgOff': 'Sharing is switched off in this organisation. Nothing was stored.',
    'privacy.undo': 'Undo',
  },
});

/**
 * Merges the keys into the catalogue's own `Texts` interface. This extends that module rather than
 * declaring a new one because the import above makes this file a module itself.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
