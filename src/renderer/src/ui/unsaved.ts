/** `asked` means that the person must first decide about unsaved edits. */
export type Leaving = 'left' | 'asked';

/** Protects a view's unsaved edits: `guard` runs an action immediately, or after the person has decided about them. */
interface Guard {
  guard: (action: () => void) => void;
  /** Withdraws the question and keeps the edits. */
  keep: () => void;
  /** The edits are stored locally and return when the page is opened again. */
  isStored?: boolean;
}

/** The guards of the open settings and of open dialogs with a form. The topmost one is last. */
let open: readonly Guard[] = [];

/** Registers the guard of a view while it is open. Returns the unsubscribe function. */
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

/** Runs an action that would leave the open settings or a form. Asks about unsaved edits first. */
export const guardUnsaved = (action: () => void): void => ask(open, action);

/** Runs an action that closes or reloads the page. Asks first about edits that would get lost. */
export const guardPage = (action: () => void): void =>
  ask(
    open.filter(({ isStored }) => !isStored),
    action,
  );
