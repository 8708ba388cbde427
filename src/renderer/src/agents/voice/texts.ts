import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.voice.lead':
      'So klingt {name} im Anruf und beim Vorlesen. Klick wählt und spielt, mit ← → hörst du durch.',
    'ac.voice.saved': 'Stimme {name}',
  },
  en: {
    'ac.voice.lead':
      'How {name} sounds on calls and when reading aloud. Click picks and plays, ← → to listen through.',
    'ac.voice.saved': 'Voice {name}',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
