/*
 * Holds the kit's fixed texts as pairs, German first and English second, and gives components a
 * lookup function for the current language. `useKitText` is a hook and must be called while
 * rendering, but the function it returns also works in event handlers. That function keeps the
 * language of the render that created it. Placeholders such as `{name}` come back unfilled.
 */
import { useKitLanguage } from './language';

/** The kit's own texts in German and English. All others come from the caller. */
const TEXTS = {
  back: ['Zurück', 'Back'],
  cancel: ['Abbrechen', 'Cancel'],
  close: ['Schließen', 'Close'],
  loading: ['Lädt …', 'Loading …'],
  more: ['Mehr', 'More'],
  retry: ['Erneut versuchen', 'Try again'],
  remove: ['Entfernen', 'Remove'],
  typeName: ['Zum Bestätigen „{name}“ eintippen', 'Type “{name}” to confirm'],
  crashTitle: ['Das ist schiefgegangen', 'Something went wrong'],
  crashText: [
    'Dieser Bereich lässt sich gerade nicht zeigen. Der Rest läuft weiter.',
    'This area can’t be shown right now. Everything else keeps running.',
  ],
  showPassword: ['Passwort zeigen', 'Show password'],
  hidePassword: ['Passwort verbergen', 'Hide password'],
  notifications: ['Hinweise', 'Notices'],
  previous: ['Vorheriges Bild', 'Previous image'],
  next: ['Nächstes Bild', 'Next image'],
  pictureMissing: ['Das Bild ließ sich nicht laden.', 'This image couldn’t be loaded.'],
  pictureTooLarge: [
    'Das Bild ist zu groß, um es hier zu zeigen.',
    'This image is too large to be shown here.',
  ],
  zoom: ['Originalgröße', 'Actual size'],
  clearSearch: ['Suche leeren', 'Clear search'],
  send: ['Senden', 'Send'],
  step: ['Schritt', 'Step'],
  stop: ['Stopp', 'Stop'],
  uploading: ['Wird hochgeladen', 'Uploading'],
} as const satisfies Record<string, readonly [string, string]>;

/**
 * Derived from the table, so a misspelt key fails type checking and a new text needs only a new
 * entry.
 */
type KitText = keyof typeof TEXTS;

/** Returns the kit's texts in the current language. The component renders again when the language changes. */
export function useKitText(): (key: KitText) => string {
  const language = useKitLanguage();
  // Any language other than `de` gets English: `back` gives `Zurück` for `de` and `Back`
  // otherwise.
  return (key) => TEXTS[key][language === 'de' ? 0 : 1];
}
