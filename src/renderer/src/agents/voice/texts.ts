/*
 * Defines the German and English texts for choosing and previewing a voice, and adds their keys to
 * the catalog's types.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Keep the keys the same in both languages, and keep `{name}` where it occurs: the caller supplies
 * its value.
 */
export const texts = defineTexts({
  de: {
    'ac.voice.lead':
      'So klingt {name} im Anruf und beim Vorlesen. Klick wählt und spielt, mit ← → hörst du durch.',
    'ac.voice.saved': 'Stimme {name}',

    'voiceChat.previewFailed': 'Probehören ging gerade nicht.',
    'voiceChat.voice': 'Stimme',
    'voiceChat.voiceHint': 'So klingt {name} in Anrufen.',
    'voiceChat.voicesFailed': 'Stimmen konnten gerade nicht geladen werden.',
  },
  en: {
    'ac.voice.lead':
      'How {name} sounds on calls and when reading aloud. Click picks and plays, ← → to listen through.',
    'ac.voice.saved': 'Voice {name}',

    'voiceChat.previewFailed': 'Preview did not work right now.',
    'voiceChat.voice': 'Voice',
    'voiceChat.voiceHint': 'This is how {name} sounds in calls.',
    'voiceChat.voicesFailed': 'Voices could not be loaded right now.',
  },
});

/**
 * Merges with the catalog's own interface, so a key added above is known here without another
 * change.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
