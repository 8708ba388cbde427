/** For tests, benches and the gallery: they show parts of the page without the views that bring their texts. */
import.meta.glob('../../**/*texts.ts', { eager: true });
