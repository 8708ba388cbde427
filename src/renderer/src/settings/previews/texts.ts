/*
 * Holds the German and English wording for the previews settings and adds its keys to the shared
 * catalogue type. Components never use these strings directly: they pass a key and values to
 * `translate`, which fills the placeholders in braces. Both languages define the same keys with
 * the same placeholders, so a change to one has to be repeated in the other. The page imports this
 * module just for its effect, so that the definitions have run before anything is rendered.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Some texts have a singular form under a key ending in 1, either in place of N or added to the
 * name. Callers name only the general key: `previews.sharesN` with n = 1 gives "1 active share
 * link", taken from `previews.shares1`. Hours work differently, as `minutesText` itself chooses
 * between `previews.hour` and `previews.hours`. In `previews.intro`, `idle` is a finished phrase
 * such as "2 hours", while `days` is only the number, so the unit stands in the text.
 */
export const texts = defineTexts({
  de: {
    'previews.delete': 'Löschen …',
    'previews.deletedN': '{n} Previews gelöscht',
    'previews.deleted1': '1 Preview gelöscht',
    'previews.deletedToast': 'Preview gelöscht',
    'previews.deleteEnded': 'Beendete löschen …',
    'previews.deleteEndedText':
      'Beendete und archivierte Previews verschwinden samt ihren Teilen-Links. Die Dateien in der Werkstatt bleiben erhalten.',
    'previews.deleteEndedTitle': '{n} beendete Previews löschen?',
    'previews.deleteEndedTitle1': 'Beendete Preview löschen?',
    'previews.deleteFailed': 'Preview nicht gelöscht',
    'previews.deleteText':
      'Der Eintrag verschwindet und alle Teilen-Links werden sofort ungültig. Die Dateien in der Werkstatt bleiben erhalten.',
    'previews.deleteTextLive':
      'Der Server wird gestoppt, der Eintrag verschwindet und alle Teilen-Links werden sofort ungültig. Die Dateien in der Werkstatt bleiben erhalten.',
    'previews.deleteTitle': 'Preview „{title}“ löschen?',
    'previews.hour': '1 Stunde',
    'previews.hours': '{n} Stunden',
    'previews.intro':
      'Was deine Agents gebaut und gezeigt haben. Server stoppen nach {idle} ohne Aufruf, statische Previews werden nach {days} Tagen archiviert.',
    'previews.kind.static': 'Statische Seite',
    'previews.lastSeen': 'zuletzt aufgerufen {when}',
    'previews.loadFailed': 'Previews ließen sich nicht laden',
    'previews.minutes': '{n} Minuten',
    'previews.minutes1': '1 Minute',
    'previews.neverSeen': 'noch nicht aufgerufen',
    'previews.none': 'Agents mit Werkstatt zeigen hier, was sie gebaut haben.',
    'previews.open': 'Öffnen',
    'previews.shares1': '1 Teilen-Link aktiv',
    'previews.sharesN': '{n} Teilen-Links aktiv',
    'previews.unavailable': 'Previews nicht verfügbar',
  },
  en: {
    'previews.delete': 'Delete …',
    'previews.deletedN': '{n} previews deleted',
    'previews.deleted1': '1 preview deleted',
    'previews.deletedToast': 'Preview deleted',
    'previews.deleteEnded': 'Delete stopped ones …',
    'previews.deleteEndedText':
      'Stopped and archived previews disappear together with their share links. The files in the workshop are kept.',
    'previews.deleteEndedTitle': 'Delete {n} stopped previews?',
    'previews.deleteEndedTitle1': 'Delete the stopped preview?',
    'previews.deleteFailed': 'Preview not deleted',
    'previews.deleteText':
      'The entry disappears and all share links stop working immediately. The files in the workshop are kept.',
    'previews.deleteTextLive':
      'The server is stopped, the entry disappears and all share links stop working immediately. The files in the workshop are kept.',
    'previews.deleteTitle': 'Delete preview “{title}”?',
    'previews.hour': '1 hour',
    'previews.hours': '{n} hours',
    'previews.intro':
      'What your agents built and showed. Servers stop after {idle} without a visit; static previews are archived after {days} days.',
    'previews.kind.static': 'Static page',
    'previews.lastSeen': 'last opened {when}',
    'previews.loadFailed': 'Previews could not be loaded',
    'previews.minutes': '{n} minutes',
    'previews.minutes1': '1 minute',
    'previews.neverSeen': 'not opened yet',
    'previews.none': 'Agents with workshop access show what they built here.',
    'previews.open': 'Open',
    'previews.shares1': '1 active share link',
    'previews.sharesN': '{n} active share links',
    'previews.unavailable': 'Previews not available',
  },
});

/**
 * Merges the keys above into the catalogue's `Texts` interface. This exists only for the type
 * checker and produces no code, so it doesn't replace importing the module.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
