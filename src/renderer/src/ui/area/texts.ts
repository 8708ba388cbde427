/*
 * Defines the German and English texts that the area components look up by their `ar.` keys.
 * Components import the module for this effect alone. `ar.more1` is separate because the German
 * wording changes in the singular.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ar.cancel': 'Abbrechen',
    'ar.close': 'Schließen',
    'ar.loading': 'Lädt',
    'ar.moreN': '+ {n} weitere',
    'ar.more1': '+ 1 weiteres',
    'ar.reset': 'Zurücksetzen',
    'ar.retry': 'Erneut versuchen',
    'ar.searchClear': 'Suche leeren',
    'ar.undo': 'Rückgängig',
  },
  en: {
    'ar.cancel': 'Cancel',
    'ar.close': 'Close',
    'ar.loading': 'Loading',
    'ar.moreN': '+ {n} more',
    'ar.more1': '+ 1 more',
    'ar.reset': 'Reset',
    'ar.retry': 'Try again',
    'ar.searchClear': 'Clear search',
    'ar.undo': 'Undo',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
