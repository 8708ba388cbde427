/*
 * Holds the German and English messages for dictation and voice input, and passes them to
 * `defineTexts` in one object. Their keys are derived from that object and added to the catalog's
 * `Texts` interface, so the wording and the type of its keys can't drift apart. The code that
 * picks a message refers to it by key alone.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * `{what}` in `voice.denied` is a placeholder and must keep the same name in both languages. The
 * limits of 2 and 30 minutes are plain words in the sentences, not values that are filled in, so
 * they have to be edited by hand if the limits change.
 */
export const texts = defineTexts({
  de: {
    'dict.denied': 'Kein Zugriff aufs Mikrofon.',
    'dict.max': 'Nach 2 Minuten übernommen.',
    'dict.nothing': 'Nichts verstanden.',

    'voice.backgroundStopped':
      'Das Diktat hat geendet, weil das Fenster nicht mehr zu sehen war. Dein Text bleibt im Feld.',
    'voice.denied': 'Zum Diktieren braucht Bolm Zugriff auf {what}.',
    'voice.escHint': 'Esc bricht ab',
    'voice.failed': 'Die Spracheingabe hat nicht geklappt.',
    'voice.interrupted': 'Das Diktat hat geendet, das Mikrofon ist nicht mehr da. Dein Text bleibt im Feld.',
    'voice.maxReached':
      'Das Diktat hat nach 30 Minuten geendet, dein Text bleibt im Feld. Klick aufs Mikrofon, um weiterzumachen.',
    'voice.microphone': 'das Mikrofon',
    'voice.noMic': 'Kein Mikrofon da.',
    'voice.nothingHeard': 'Nichts verstanden. Klick aufs Mikrofon und versuch es noch einmal.',
    'voice.offline': 'Keine Verbindung. Die Aufnahme ließ sich nicht in Text umwandeln.',
    'voice.stop': 'Diktat beenden',
    'voice.transcribing': 'Wird in Text umgewandelt …',
    'voice.unavailable': 'Für diese Sprache gibt es auf diesem Gerät keine Spracheingabe.',
  },
  en: {
    'dict.denied': 'No access to the microphone.',
    'dict.max': 'Taken over after 2 minutes.',
    'dict.nothing': "Didn't catch that.",

    'voice.backgroundStopped':
      'Dictation stopped because the window was no longer visible, your text stays in the field.',
    'voice.denied': 'Dictation needs access to {what}.',
    'voice.escHint': 'Esc to cancel',
    'voice.failed': "Voice input didn't work.",
    'voice.interrupted':
      'Dictation stopped, the microphone is no longer available. Your text stays in the field.',
    'voice.maxReached':
      'Dictation stopped after 30 minutes, your text stays in the field. Click the microphone to continue.',
    'voice.microphone': 'the microphone',
    'voice.noMic': 'No microphone available.',
    'voice.nothingHeard': "Didn't catch that, click the microphone and try again.",
    'voice.offline': "No connection. The recording couldn't be transcribed.",
    'voice.stop': 'Stop dictation',
    'voice.transcribing': 'Transcribing …',
    'voice.unavailable': "Voice input isn't available for this language on this device.",
  },
});

/**
 * Declaration merging adds these keys to those that other modules contribute. The interface is
 * empty because everything it needs comes from `Keys<typeof texts>`.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
