import { isDictating, writtenField, writtenSoFar } from '@/lib/writing';
import { counters } from './state';

let lastWish: unknown;

/**
 * For what opens a place after a wait. What it answers tells whether the person still waits for that: who has gone
 * elsewhere, wished for another place or begun to write since stays where they are. The same `wish` twice is one.
 */
export function awaitPlace(wish: unknown = Symbol('place')): () => boolean {
  lastWish = wish;
  const { loadGeneration, navSeq } = counters;
  const written = writtenSoFar();
  return () =>
    lastWish === wish &&
    loadGeneration === counters.loadGeneration &&
    navSeq === counters.navSeq &&
    written === writtenSoFar() &&
    !isDictating();
}

let taken: { navSeq: number; field: Element | null } | null = null;

/** A place went away under the person's hands: what they go on writing must not land in the next. */
export const leaveCursor = (): void => {
  taken = { navSeq: counters.navSeq, field: writtenField() };
};

/** Until the person goes somewhere, or writes elsewhere, nothing takes the cursor by itself. */
export const isCursorLeft = (): boolean =>
  taken?.navSeq === counters.navSeq && taken.field === writtenField();
