/*
 * Defines the German and English texts for choosing a mascot's look and adds their keys to the
 * type of the shared catalogue. Modules that show these texts import it without a name, just so
 * that it runs.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Placeholders must have the same name in both languages, because callers pass values by name: an
 * `n` of 2 gives "Variante 2" or "Variant 2".
 */
export const texts = defineTexts({
  de: {
    'ac.look.color': 'Farbe {n}',
    'ac.look.fromCat': 'Farbe der Katze',
    'ac.look.fromName': 'Vom Namen',
    'ac.look.more': 'Neue Varianten',
    'ac.look.saved': 'Aussehen gespeichert',
    'ac.look.variant': 'Variante {n}',
    'ac.look.variants': 'Varianten',

    'newAgent.color': 'Farbe',

    'wizard.look.bunny': 'Hase',
    'wizard.look.cat': 'Katze',
    'wizard.look.devil': 'Teufelchen',
    'wizard.look.kind': 'Art',
    'wizard.look.variantBefore': 'Bisher',
  },
  en: {
    'ac.look.color': 'Color {n}',
    'ac.look.fromCat': 'Cat’s color',
    'ac.look.fromName': 'From the name',
    'ac.look.more': 'New variants',
    'ac.look.saved': 'Look saved',
    'ac.look.variant': 'Variant {n}',
    'ac.look.variants': 'Variants',

    'newAgent.color': 'Colour',

    'wizard.look.bunny': 'Bunny',
    'wizard.look.cat': 'Cat',
    'wizard.look.devil': 'Little devil',
    'wizard.look.kind': 'Kind',
    'wizard.look.variantBefore': 'Current',
  },
});

/**
 * Declaration merging makes the keys known to the type checker. It has no effect at run time.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
