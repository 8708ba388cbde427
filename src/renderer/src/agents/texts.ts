import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.backEsc': 'Zurück (Esc)',
    'ac.undone': 'Zurückgesetzt',
  },
  en: {
    'ac.backEsc': 'Back (Esc)',
    'ac.undone': 'Undone',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
