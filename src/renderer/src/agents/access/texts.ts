import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.access.off': '{what} aus',
    'ac.access.on': '{what} an',
    'ac.screenOff': 'Bildschirm aus',
    'ac.screenOn': 'Bildschirm an',
  },
  en: {
    'ac.access.off': '{what} off',
    'ac.access.on': '{what} on',
    'ac.screenOff': 'Screen off',
    'ac.screenOn': 'Screen on',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
