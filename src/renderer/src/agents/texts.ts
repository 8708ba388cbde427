/*
 * Defines one text in German and English and adds its key to `Texts`.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.undone': 'Zurückgesetzt',
  },
  en: {
    'ac.undone': 'Undone',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
