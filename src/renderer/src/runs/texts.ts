/*
 * Defines the German and English texts about runs under the same keys, with `{name}` as a slot
 * that `translate` fills. Components import this module only for its effect, so that the texts are
 * defined before they are needed.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'activity.loadFailed': 'Aktivität ließ sich nicht laden',

    'coord.next': '{name} ist als Nächstes dran',
    'coord.waitsSlot': '{name} wartet auf freien Platz',

    'run.failedShort': 'ist auf einen Fehler gestoßen',
    'run.historyOf': 'Verlauf von {name}',
    'run.loading': 'Verlauf wird geladen …',
    'run.noSteps': 'Für diesen Lauf sind keine Schritte aufgezeichnet.',
    'run.panel': 'Verlauf',
    'run.waitsFor': 'wartet auf {name}',

    'stop.label': 'Anhalten',
    'stop.stopped': 'angehalten',
  },
  en: {
    'activity.loadFailed': 'Activity could not be loaded',

    'coord.next': '{name} is up next',
    'coord.waitsSlot': '{name} waits for a free slot',

    'run.failedShort': 'ran into an error',
    'run.historyOf': 'History of {name}',
    'run.loading': 'Loading history …',
    'run.noSteps': 'No steps were recorded for this run.',
    'run.panel': 'History',
    'run.waitsFor': 'waits for {name}',

    'stop.label': 'Stop',
    'stop.stopped': 'stopped',
  },
});

/**
 * Merges the keys into the catalog's `Texts` type. This must be an interface, since a type alias
 * can't be merged, and it has no effect at runtime.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
