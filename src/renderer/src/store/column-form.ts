/** The form in the column beside the work, which goes with whatever takes the column's place. */
interface ColumnForm {
  hasEdits: () => boolean;
  /** Runs the action once the person has let their edits go. */
  ask: (go: () => void) => void;
}

let open: ColumnForm | null = null;

/** Returns what ends it. */
export function openColumnForm(form: ColumnForm): () => void {
  open = form;
  return () => {
    if (open === form) open = null;
  };
}

export const columnHasEdits = (): boolean => open?.hasEdits() ?? false;

/** For what takes the column's place: runs now, or after the question. */
export const leaveColumnForm = (go: () => void): void => (open?.hasEdits() ? open.ask(go) : go());
