export const texts = {
  de: {
    'ar.cancel': 'Abbrechen',
    'ar.close': 'Schließen',
    'ar.loading': 'Lädt',
    'ar.more': 'Mehr',
    'ar.moreN': '+ {n} weitere',
    'ar.reset': 'Zurücksetzen',
    'ar.retry': 'Erneut versuchen',
    'ar.searchClear': 'Suche leeren',
    'ar.undo': 'Rückgängig',
  },
  en: {
    'ar.cancel': 'Cancel',
    'ar.close': 'Close',
    'ar.loading': 'Loading',
    'ar.more': 'More',
    'ar.moreN': '+ {n} more',
    'ar.reset': 'Reset',
    'ar.retry': 'Try again',
    'ar.searchClear': 'Clear search',
    'ar.undo': 'Undo',
  },
};
