/*
 * Holds the German and English wording for a tile that changed while it was being read and for
 * answers to it that failed. `defineTexts` takes one object per language, both with the same keys.
 * The declaration at the end merges those keys into the catalog's `Texts` interface.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'tile.changed': 'Die Kachel hat sich gerade geändert. Lies sie noch einmal, bevor du dich entscheidest.',
    'tile.errorDecided': 'Diese Kachel ist schon beantwortet.',
    'tile.errorExpired': 'Diese Kachel ist abgelaufen.',
    'tile.errorGeneric': 'Das hat nicht geklappt. Versuche es noch einmal.',
    'tile.errorGone': 'Diese Kachel oder dieser Knopf ist nicht mehr da.',
    'tile.errorInput': 'Die Eingaben passen nicht. Prüfe die Felder und versuche es noch einmal.',
    'tile.errorNetwork': 'Keine Verbindung. Versuche es gleich noch einmal.',
    'tile.errorOwner': 'Das kann nur der Besitzer des Agents entscheiden.',
    'tile.errorTooFast': 'Einen Moment bitte, dann noch einmal.',
  },
  en: {
    'tile.changed': 'The tile has just changed. Read it again before you decide.',
    'tile.errorDecided': 'This tile has already been answered.',
    'tile.errorExpired': 'This tile has expired.',
    'tile.errorGeneric': 'That didn’t work. Try again.',
    'tile.errorGone': 'This tile or button is no longer there.',
    'tile.errorInput': 'The inputs don’t fit. Check the fields and try again.',
    'tile.errorNetwork': 'No connection. Try again in a moment.',
    'tile.errorOwner': 'Only the agent’s owner can decide this.',
    'tile.errorTooFast': 'One moment, then try again.',
  },
});

/**
 * Exists for the type checker alone and adds nothing at run time. Because the keys are derived
 * from `texts`, a new entry above needs no second edit here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
