/*
 * Registers the texts of the job page in German and English, and adds their keys to the type of
 * the whole catalog. The page imports this module only for that effect, and then asks for the
 * texts by key.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * A key belongs in both languages. `{name}` is a placeholder, so whoever asks for such a text has
 * to pass `name`. Question marks at the end of labels are removed by the job page when it lists
 * conflicting fields.
 */
export const texts = defineTexts({
  de: {
    'ac.job.instrHint': 'So arbeitet {name}: Ton, Regeln, was immer gilt.',
    'ac.job.replaceText': 'Diese Fassung ersetzt die Instruktionen, die du gerade schreibst.',
    'ac.job.what': 'Wofür ist er da?',
    'ac.job.when': 'Wann soll man {name} fragen?',

    'profile.instructions': 'Instruktionen',
    'profile.instructionsPlaceholder': 'Wie soll der Agent arbeiten? Was darf er, was nicht?',
    'profile.jobPlaceholder': 'Was macht dieser Agent rund um die Uhr?',
    'profile.whenToUseHint': 'Wofür soll dieser Agent in Channels ohne @ gewählt werden?',
    'profile.whenToUsePlaceholder': 'z. B. Rechnungen, offene Posten, Mahnungen',
  },
  en: {
    'ac.job.instrHint': 'How {name} works: tone, rules, what always applies.',
    'ac.job.replaceText': 'This version replaces the instructions you’re writing.',
    'ac.job.what': 'What is it for?',
    'ac.job.when': 'When should people ask {name}?',

    'profile.instructions': 'Instructions',
    'profile.instructionsPlaceholder': 'How should the agent work? What may it do, what not?',
    'profile.jobPlaceholder': 'What does this agent do around the clock?',
    'profile.whenToUseHint': 'What should this agent be picked for in channels without an @?',
    'profile.whenToUsePlaceholder': 'e.g. invoices, open items, payment reminders',
  },
});

/**
 * Declaration merging derives the keys from `texts`, so a new entry above is known to the type
 * without being repeated here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
