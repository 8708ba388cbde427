/** `asked`: unsaved edits stand against it, and the answer is the person's. */
export type Leaving = 'left' | 'asked';

/** Runs the action now, or once the person has decided about their edits. */
interface Guard {
  guard: (action: () => void) => void;
  /** Withdraws the question and keeps the edits. */
  keep: () => void;
  /** What is written there comes back with the next page. */
  isStored?: boolean;
}

/** Of the settings and of dialogs with a form, the uppermost last. */
let open: readonly Guard[] = [];

/** Marks the guard of what is open; returns what ends that. */
export function openSaveGuard(guard: Guard): () => void {
  open = [...open, guard];
  return () => {
    open = open.filter((other) => other !== guard);
  };
}

export const withdrawQuestion = (): void => {
  for (const guard of open) guard.keep();
};

const ask = (guards: readonly Guard[], action: () => void): void =>
  guards.reduce(
    (next, { guard }) =>
      () =>
        guard(next),
    action,
  )();

/** For what would take the person away from open settings, or from a form, without knowing of them. */
export const guardUnsaved = (action: () => void): void => ask(open, action);

/** For what ends the page. */
export const guardPage = (action: () => void): void =>
  ask(
    open.filter(({ isStored }) => !isStored),
    action,
  );
