/** Runs the action now, or once the person has decided about their edits. */
interface Guard {
  guard: (action: () => void) => void;
  /** Withdraws the question and keeps the edits. */
  keep: () => void;
}

let open: Guard | null = null;

/** Marks the guard of the settings that are open; returns what ends that. */
export function openSaveGuard(guard: Guard): () => void {
  open = guard;
  return () => {
    if (open === guard) open = null;
  };
}

export const withdrawQuestion = (): void => open?.keep();

/** For what would take the person away from open settings without knowing of them. */
export const guardUnsaved = (action: () => void): void => (open ? open.guard(action) : action());
