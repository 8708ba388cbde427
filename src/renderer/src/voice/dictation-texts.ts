import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'dict.denied': 'Kein Zugriff auf das Mikrofon.',
    'dict.failed': 'Diktieren geht gerade nicht.',
    'dict.max': 'Nach 2 Minuten übernommen.',
    'dict.noMic': 'Kein Mikrofon gefunden.',
    'dict.nothing': 'Nichts verstanden.',
    'dict.offline': 'Keine Verbindung, der Text bleibt im Feld.',
    'voice.backgroundStopped':
      'Das Diktat wurde beendet, weil das Fenster nicht mehr zu sehen war. Dein Text bleibt im Feld.',
    'voice.interrupted':
      'Das Diktat wurde beendet, das Mikrofon ist nicht mehr da. Dein Text bleibt im Feld.',
    'voiceChat.dictationInCall': 'Während eines Anrufs ist das Diktieren aus.',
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
    'voice.interrupted':
      'Dictation stopped, the microphone is no longer available. Your text stays in the field.',
    'voiceChat.dictationInCall': 'Dictation is off during a call.',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
