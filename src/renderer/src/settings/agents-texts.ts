/*
 * Defines the German and English wording for the list of agents and merges its keys into the
 * catalogue's `Texts` type.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Placeholders such as `{name}` must be spelled the same in both languages, because callers fill
 * them by name.
 */
export const texts = defineTexts({
  de: {
    'agents.intro':
      'Alle Agents in diesem Kontext an einem Ort. Ausgeschaltet schläft ein Agent: Er reagiert auf nichts mehr, bis du ihn wieder einschaltest.',
    'agents.more': 'Mehr zu {name}',

    'profile.edit': 'Bearbeiten',
  },
  en: {
    'agents.intro':
      'All agents in this context in one place. A switched-off agent sleeps: it reacts to nothing until you switch it back on.',
    'agents.more': 'More for {name}',

    'profile.edit': 'Edit',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
