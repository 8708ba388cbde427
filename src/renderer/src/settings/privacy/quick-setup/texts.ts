/*
 * Supplies the German and English wording of the dialog that turns on privacy for an organisation.
 * `defineTexts` receives both languages together, and the module declaration at the end adds the
 * resulting keys to the catalog's type. Both languages carry the same keys, so a new text needs an
 * entry in each. The tests of the dialog look up buttons and messages by their English wording, so
 * a changed text there has to be changed in the test as well.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * `{error}` in the failure text is a slot for the reason and must keep that name in both
 * languages. The other texts have no slots.
 */
export const texts = defineTexts({
  de: {
    'setupPrivacy.all': 'Alle Einstellungen',
    'setupPrivacy.auto': 'Automatische Erkennung',
    'setupPrivacy.autoHint': 'Findet Personendaten von selbst, ohne Begriffsliste',
    'setupPrivacy.cancel': 'Abbrechen',
    'setupPrivacy.consent':
      'Für die automatische Erkennung brauchst du die Zustimmung zu Ziffer 7 der AGB. Der Dialog dazu öffnet sich beim Einschalten.',
    'setupPrivacy.enable': 'Einschalten',
    'setupPrivacy.failed': 'Speichern ging nicht: {error}',
    'setupPrivacy.lead':
      'Bevor etwas an die KI geht, ersetzt Zavi Namen, E-Mail-Adressen und andere Personendaten durch Platzhalter. Das ist freiwillig: Module, Postfächer und Agents funktionieren auch ohne.',
    'setupPrivacy.loadFailed': 'Einstellungen ließen sich nicht laden',
    'setupPrivacy.main': 'Pseudonymisierung',
    'setupPrivacy.mainHint': 'Hauptschalter für die ganze Organisation',
    'setupPrivacy.on': 'an',
    'setupPrivacy.readOnly': 'Nur Admins dieser Organisation können den Datenschutz einschalten.',
    'setupPrivacy.retry': 'Erneut versuchen',
    'setupPrivacy.title': 'Datenschutz einschalten',
    'setupPrivacy.unavailable':
      'Die automatische Erkennung ist gerade nicht verfügbar. Versuch es später noch einmal.',
    'setupPrivacy.waitingConsent': 'Bitte stimme im Dialog zu, danach geht es hier von selbst weiter.',
  },
  en: {
    'setupPrivacy.all': 'All settings',
    'setupPrivacy.auto': 'Automatic detection',
    'setupPrivacy.autoHint': 'Finds personal data on its own, without a list of terms',
    'setupPrivacy.cancel': 'Cancel',
    'setupPrivacy.consent':
      'Automatic detection needs your consent to section 7 of the terms. The dialog for it opens when you turn it on.',
    'setupPrivacy.enable': 'Turn on',
    'setupPrivacy.failed': 'Saving didn’t work: {error}',
    'setupPrivacy.lead':
      'Before anything goes to the AI, Zavi replaces names, email addresses and other personal data with placeholders. This is optional: modules, mailboxes and agents work without it too.',
    'setupPrivacy.loadFailed': 'Settings could not be loaded',
    'setupPrivacy.main': 'Pseudonymisation',
    'setupPrivacy.mainHint': 'Main switch for the whole organization',
    'setupPrivacy.on': 'on',
    'setupPrivacy.readOnly': 'Only admins of this organization can turn privacy on.',
    'setupPrivacy.retry': 'Try again',
    'setupPrivacy.title': 'Turn on privacy',
    'setupPrivacy.unavailable': 'Automatic detection isn’t available right now. Please try again later.',
    'setupPrivacy.waitingConsent': 'Please agree in the dialog, this continues on its own afterwards.',
  },
});

/**
 * This merges with the `Texts` interface of the catalog, so the keys follow from the object above
 * and needn't be listed again. It exists only for the type checker and adds nothing at run time.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
