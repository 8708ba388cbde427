import { isDialogOpen } from 'bolm-ui/open-layer';
import { isDictating, isWriting, leftOffSoFar, writtenField, writtenSoFar } from '@/lib/writing';
import { counters } from '../state';

let lastWish: unknown;

/**
 * For what opens a place after a wait. What it answers tells whether the person still waits for that: who has gone
 * elsewhere, wished for another place or begun to write since stays where they are. The same `wish` twice is one.
 */
export function awaitPlace(wish: unknown = Symbol('place')): () => boolean {
  lastWish = wish;
  const { loadGeneration, navSeq } = counters;
  const written = writtenSoFar();
  // Who dictates and goes elsewhere means it.
  const dictated = isDictating();
  return () =>
    lastWish === wish &&
    loadGeneration === counters.loadGeneration &&
    navSeq === counters.navSeq &&
    written === writtenSoFar() &&
    (dictated || !isDictating());
}

/** In a dialog or beside the main area: what opens there by itself must not take the cursor. */
export const writesElsewhere = (): boolean =>
  isDialogOpen() || (isWriting() && !document.activeElement?.closest('main'));

/** What changes once the person does something else than go on writing where they were. */
const whereabouts = () => [counters.navSeq, writtenField(), leftOffSoFar()] as const;
let taken: ReturnType<typeof whereabouts> | undefined;

/** A place went away under the person's hands: what they go on writing must not land in the next. */
export const leaveCursor = (): void => {
  taken = whereabouts();
};

/** Until the person goes somewhere, presses something or writes elsewhere, nothing takes the cursor by itself. */
export const isCursorLeft = (): boolean => {
  const now = whereabouts();
  return taken?.every((each, i) => each === now[i]) ?? false;
};
