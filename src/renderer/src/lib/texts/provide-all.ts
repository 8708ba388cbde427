/** Loads all texts for tests, benchmarks and the gallery. These render components without the views that import them. */
import.meta.glob('../../**/*texts.ts', { eager: true });
