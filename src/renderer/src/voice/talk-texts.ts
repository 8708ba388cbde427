/*
 * Holds the German and English wording for push-to-talk and passes it to `defineTexts` in one
 * object. The keys of that object then extend the catalog's `Texts` interface, so the type of
 * known keys grows with the entries here. A new text needs an entry under the same key in both
 * languages.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * The shortcuts in `talk.modeToggle` are written out for both kinds of keyboard, so a changed
 * shortcut has to be edited here in each language.
 */
export const texts = defineTexts({
  de: {
    'talk.answer': 'Antwort',
    'talk.answerShow': 'Nur zeigen',
    'talk.answerSpeak': 'Vorlesen und zeigen',
    'talk.cat': 'Katze am Bildschirmrand',
    'talk.catHint': 'Sie hört zu, solange du die Taste hältst.',
    'talk.grantKeys': 'Tastenzugriff erlauben',
    'talk.intro': 'Taste halten, reden, loslassen: Dein Agent antwortet.',
    'talk.key': 'Sprechtaste',
    'talk.modeToggle':
      'Ohne „Eingabeüberwachung“ hört Bolm keine gehaltene Taste. Bis dahin startest und sendest du mit ⌘⇧Leertaste bzw. Strg+Umschalt+Leertaste.',
    'talk.target': 'Sprechen mit',
    'talk.targetAuto': 'Automatisch',
    'talk.targetHint': 'Wer deine gesprochenen Nachrichten bekommt.',
    'talk.title': 'Sprechen auf Tastendruck',
  },
  en: {
    'talk.answer': 'Answer',
    'talk.answerShow': 'Show only',
    'talk.answerSpeak': 'Read aloud and show',
    'talk.cat': 'Cat at the edge of the screen',
    'talk.catHint': 'It listens while you hold the key.',
    'talk.grantKeys': 'Allow key access',
    'talk.intro': 'Hold the key, talk, let go: your agent answers.',
    'talk.key': 'Push-to-talk key',
    'talk.modeToggle':
      'Without “Input Monitoring” Bolm can’t hear a held key. Until then, start and send with ⌘⇧Space or Ctrl+Shift+Space.',
    'talk.target': 'Talk to',
    'talk.targetAuto': 'Automatic',
    'talk.targetHint': 'Who gets your spoken messages.',
    'talk.title': 'Push-to-talk',
  },
});

/**
 * Merges with the `Texts` interface in the catalog module instead of replacing it.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
