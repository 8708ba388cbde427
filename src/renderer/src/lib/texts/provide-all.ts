/** Loads all texts for tests, benchmarks and the gallery, which render components without the views around them. */
import.meta.glob('../../**/*texts.ts', { eager: true });
