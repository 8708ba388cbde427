/** The form in the column beside the work, which goes with whatever takes the column's place. */
interface ColumnForm {
  hasEdits: () => boolean;
  /** Runs the first once the person has let their edits go, the second when they go on with them. */
  ask: (go: () => void, stay?: () => void) => void;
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
export const leaveColumnForm = (go: () => void, stay?: () => void): void =>
  open?.hasEdits() ? open.ask(go, stay) : go();
