/*
 * Holds the German and English texts for the composer's placeholder and for dictation, and adds
 * their keys to the catalog's types. `placeholder.ts` imports this module without using its
 * export, just so that the call below runs before it translates. Both languages have the same
 * keys, and the names in braces must match the values that callers pass.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * The channel text contains the `#` itself. The other placeholder doesn't, so `placeholderFor`
 * passes `#name` when it uses that text for a channel without agents.
 */
export const texts = defineTexts({
  de: {
    'chat.placeholderChannel': 'Nachricht an #{name} · ohne @ antwortet, wer am besten passt',
    'chat.placeholderDm': 'Nachricht an {name}',
    'dict.accept': 'Übernehmen',
    'dict.blocked.checking': 'Diktieren wird vorbereitet …',
    'dict.blocked.nomic': 'Diktieren geht nicht: kein Mikrofon gefunden.',
    'dict.blocked.offline': 'Diktieren geht ohne Verbindung nicht.',
    'dict.blocked.server': 'Diktieren geht gerade nicht, der Server wandelt keine Sprache um.',
    'dict.discard': 'Verwerfen',
    'dict.recording': 'Diktat läuft',
    'dict.retry': 'Erneut',

    'voice.busy': 'Wird in Text umgewandelt',
    'voice.elapsed': 'Läuft seit {time}',
    'voice.listening': 'Hört zu …',
    'voice.openSettings': 'Systemeinstellungen öffnen',
    'voice.openSettings@win': 'Windows-Einstellungen öffnen',
    'voice.start': 'Diktieren',
  },
  en: {
    'chat.placeholderChannel': 'Message #{name} · without @, the best fit answers',
    'chat.placeholderDm': 'Message {name}',
    'dict.accept': 'Use text',
    'dict.blocked.checking': 'Getting dictation ready …',
    'dict.blocked.nomic': "Dictation isn't possible: no microphone found.",
    'dict.blocked.offline': "Dictation doesn't work offline.",
    'dict.blocked.server': "Dictation isn't available right now, the server can't transcribe.",
    'dict.discard': 'Discard',
    'dict.recording': 'Dictating',
    'dict.retry': 'Retry',

    'voice.busy': 'Transcribing',
    'voice.elapsed': 'Running for {time}',
    'voice.listening': 'Listening …',
    'voice.openSettings': 'Open System Settings',
    'voice.openSettings@win': 'Open Windows Settings',
    'voice.start': 'Dictate',
  },
});

/**
 * This merges into the catalog's own `Texts` interface and has no effect at run time.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
