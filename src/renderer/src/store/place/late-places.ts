import { editCount, isDictating } from '@/lib/writing';
import { counters } from '../state';

let lastWish: unknown;

/**
 * Call this before a request after which another view opens. The returned function tells whether the person still waits
 * for it, and hasn't gone elsewhere, asked for another view or begun to write. An equal `wish` means the same view.
 */
export function awaitPlace(wish: unknown = Symbol('place')): () => boolean {
  lastWish = wish;
  const { loadGeneration, navSeq } = counters;
  const written = editCount();
  // If the person was already dictating when they asked for the view, they still want to go there.
  const dictated = isDictating();
  return () =>
    lastWish === wish &&
    loadGeneration === counters.loadGeneration &&
    navSeq === counters.navSeq &&
    written === editCount() &&
    (dictated || !isDictating());
}
