/*
 * Turns the details of a right click into a list of plain menu entries, without building a menu
 * itself. A field gets the editing commands, other selected text gets copying, and a link is
 * considered only if neither applies.
 */
import type { ContextMenuParams } from 'electron';

/** An entry in the menu of a right click on text, a field or a link. */
export type ContextItem =
  | { kind: 'separator' }
  | { kind: 'role'; role: 'cut' | 'copy' | 'paste' | 'selectAll'; enabled: boolean }
  | { kind: 'look-up'; text: string }
  | { kind: 'copy-link'; address: string };

type Clicked = Pick<ContextMenuParams, 'isEditable' | 'selectionText' | 'linkURL'> & {
  editFlags: Pick<ContextMenuParams['editFlags'], 'canCut' | 'canCopy' | 'canPaste'>;
};

const LOOK_UP_LENGTH = 24;

export function contextMenuModel(
  { isEditable, selectionText, linkURL, editFlags }: Clicked,
  mac: boolean,
): ContextItem[] {
  // A selection of nothing but spaces counts as empty, so cut and copy are disabled for it in a
  // field.
  const selected = selectionText.trim();
  if (isEditable) {
    return [
      { kind: 'role', role: 'cut', enabled: editFlags.canCut && selected !== '' },
      { kind: 'role', role: 'copy', enabled: editFlags.canCopy && selected !== '' },
      { kind: 'role', role: 'paste', enabled: editFlags.canPaste },
      { kind: 'separator' },
      { kind: 'role', role: 'selectAll', enabled: true },
    ];
  }
  if (selected) {
    // The cut shortens only the label: 30 characters become the first 24 and an ellipsis.
    const text = selected.length > LOOK_UP_LENGTH ? `${selected.slice(0, LOOK_UP_LENGTH)}…` : selected;
    const copy: ContextItem = { kind: 'role', role: 'copy', enabled: true };
    return mac ? [copy, { kind: 'separator' }, { kind: 'look-up', text }] : [copy];
  }
  // Other schemes, such as `mailto:`, give an empty list.
  return /^https?:\/\//i.test(linkURL) ? [{ kind: 'copy-link', address: linkURL }] : [];
}
