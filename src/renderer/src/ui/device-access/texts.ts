/*
 * Holds the German and English texts for the access that agents can get to a person's devices, and
 * registers them with the shared catalogue. The table of device areas refers to the titles and
 * hints by key and imports this module for its effect, so the texts are registered before they are
 * looked up.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * A new area needs a title and a hint in both languages. The hints tell the person what limits
 * apply, such as a confirmation before changes, so they must stay true when the access itself
 * changes.
 */
export const texts = defineTexts({
  de: {
    'mac.access.calendar': 'Kalender',
    'mac.access.calendarHint': 'Termine lesen und nach deiner Bestätigung ändern.',
    'mac.access.contacts': 'Kontakte',
    'mac.access.contactsHint': 'Bestimmte Personen suchen, nie das ganze Adressbuch.',
    'mac.access.location': 'Standort',
    'mac.access.locationHint': 'Den aktuellen Standort einmal abfragen.',
    'mac.access.photos': 'Fotos',
    'mac.access.photosHint': 'Du wählst jedes Foto selbst im Dialog, deine Mediathek bleibt zu.',
    'mac.access.reminders': 'Erinnerungen',
    'mac.access.remindersHint': 'Erinnerungen lesen und nach deiner Bestätigung ändern.',
    'mac.access.shortcuts': 'Kurzbefehle',
    'mac.access.shortcutsHint': 'Deine Kurzbefehle sehen und nach deiner Bestätigung ausführen.',
    'mac.pseudo':
      'Screenshots werden pseudonymisiert, wenn im Datenschutz „Bilder & PDFs“ an ist, mit Claude Code, Codex und der Laufzeit Zavi.',
  },
  en: {
    'mac.access.calendar': 'Calendar',
    'mac.access.calendarHint': 'Read events and, after you confirm, change them.',
    'mac.access.contacts': 'Contacts',
    'mac.access.contactsHint': 'Look up specific people, never the whole address book.',
    'mac.access.location': 'Location',
    'mac.access.locationHint': 'Ask for the current location once.',
    'mac.access.photos': 'Photos',
    'mac.access.photosHint': 'You pick each photo yourself in a dialog; your library stays closed.',
    'mac.access.reminders': 'Reminders',
    'mac.access.remindersHint': 'Read reminders and, after you confirm, change them.',
    'mac.access.shortcuts': 'Shortcuts',
    'mac.access.shortcutsHint': 'See your shortcuts and, after you confirm, run them.',
    'mac.pseudo':
      'Screenshots are pseudonymised if “Images & PDFs” is on in privacy settings, with Claude Code, Codex and the Zavi runtime.',
  },
});

/**
 * Type information only: it lets `TextKey` users name these keys without a cast.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
