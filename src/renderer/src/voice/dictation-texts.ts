/*
 * Holds the German and English messages about dictation and voice input, and makes their keys
 * known to the type checker. Both languages go to defineTexts under the same keys, and the
 * declaration at the end derives the key types from that same object. Other code asks for a text
 * by its key, as dictation.ts does with translate('voiceChat.dictationInCall').
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * A key or placeholder changed in one language needs the same change in the other. With the text
 * of 'voice.microphone' in place of {what}, 'voice.denied' reads "Dictation needs access to the
 * microphone." The 2 minutes in 'dict.max' are plain words: they match DICTATION_MAX_MS, 120,000
 * ms, in dictation.ts, but don't follow it when it changes.
 */
export const texts = defineTexts({
  de: {
    'dict.denied': 'Kein Zugriff aufs Mikrofon.',
    'dict.failed': 'Diktieren geht gerade nicht.',
    'dict.max': 'Nach 2 Minuten übernommen.',
    'dict.noMic': 'Kein Mikrofon gefunden.',
    'dict.nothing': 'Nichts verstanden.',
    'dict.offline': 'Keine Verbindung, der Text bleibt im Feld.',
    'voice.backgroundStopped':
      'Das Diktat wurde beendet, weil das Fenster nicht mehr zu sehen war. Dein Text bleibt im Feld.',
    'voice.denied': 'Das Diktat braucht Zugriff auf {what}.',
    'voice.escHint': 'Esc bricht ab',
    'voice.failed': 'Die Spracheingabe hat nicht geklappt.',
    'voice.interrupted':
      'Das Diktat wurde beendet, das Mikrofon ist nicht mehr da. Dein Text bleibt im Feld.',
    'voice.maxReached':
      'Das Diktat endete nach 30 Minuten, dein Text bleibt im Feld. Klick auf das Mikrofon, um weiterzusprechen.',
    'voice.microphone': 'das Mikrofon',
    'voice.noMic': 'Kein Mikrofon verfügbar.',
    'voice.nothingHeard': 'Nichts verstanden, klick auf das Mikrofon und versuch es noch einmal.',
    'voice.offline': 'Keine Verbindung. Die Aufnahme ließ sich nicht in Text umwandeln.',
    'voice.stop': 'Diktat beenden',
    'voice.transcribing': 'Wird in Text umgewandelt …',
    'voice.unavailable': 'Spracheingabe gibt es für diese Sprache auf diesem Gerät nicht.',
    'voiceChat.dictationInCall': 'Während eines Anrufs gibt es kein Diktat.',
  },
  en: {
    'dict.denied': 'No access to the microphone.',
    'dict.failed': "Dictation isn't working right now.",
    'dict.max': 'Taken over after 2 minutes.',
    'dict.noMic': 'No microphone found.',
    'dict.nothing': "Didn't catch that.",
    'dict.offline': 'No connection, your text stays in the field.',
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
    'voiceChat.dictationInCall': 'Dictation is off during a call.',
  },
});

/**
 * Merges these keys into the catalog's Texts interface, which affects types only. They come from
 * `typeof texts`, so a key added above needs no second entry here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
