/** A form in the agent column. It is lost when something else takes the place of the column. */
interface ColumnForm {
  hasEdits: () => boolean;
  /** Asks about unsaved edits. Calls `go` once they are saved or discarded, or `stay` if the person keeps editing. */
  ask: (go: () => void, stay?: () => void) => void;
}

let open: ColumnForm | null = null;

/** Registers the form that is open in the agent column. Returns a function that removes it. */
export function openColumnForm(form: ColumnForm): () => void {
  open = form;
  return () => {
    if (open === form) open = null;
  };
}

export const columnHasEdits = (): boolean => open?.hasEdits() ?? false;

/** Calls `go`, which replaces the agent column. If the column has unsaved edits, the person is asked first. */
export const leaveColumnForm = (go: () => void, stay?: () => void): void =>
  open?.hasEdits() ? open.ask(go, stay) : go();
