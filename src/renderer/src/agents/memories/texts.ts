/*
 * Supplies the German and English texts of the memory page, with the same keys in both languages.
 * The page passes the agent's name for the `{name}` placeholder.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.mem.all': 'Ganzes Gedächtnis',
    'ac.mem.changed': 'Zuletzt geändert',
    'ac.mem.learned': 'Gelernt in einem Lauf',
    'ac.mem.noHit': 'Nichts gefunden.',
    'ac.mem.none': '{name} hat noch nichts im Gedächtnis.',
    'ac.mem.search': 'Im Gedächtnis von {name} suchen',

    'memory.loadFailed': 'Gedächtnis ließ sich nicht laden',
  },
  en: {
    'ac.mem.all': 'Whole memory',
    'ac.mem.changed': 'Last changed',
    'ac.mem.learned': 'Learned in a run',
    'ac.mem.noHit': 'Nothing found.',
    'ac.mem.none': '{name} has nothing in memory yet.',
    'ac.mem.search': 'Search {name}’s memory',

    'memory.loadFailed': 'Memory could not be loaded',
  },
});

/**
 * Declaration merging adds the keys above to the catalog's `Texts` interface. This affects type
 * checking only.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
