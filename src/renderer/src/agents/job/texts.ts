import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.job.instrHint': 'So arbeitet {name}: Ton, Regeln, was immer gilt.',
    'ac.job.what': 'Wofür ist er da?',
    'ac.job.when': 'Wann soll man {name} fragen?',
  },
  en: {
    'ac.job.instrHint': 'How {name} works: tone, rules, what always applies.',
    'ac.job.what': 'What is it for?',
    'ac.job.when': 'When should people ask {name}?',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
