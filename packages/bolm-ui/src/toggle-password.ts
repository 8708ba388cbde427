import { flushSync } from 'react-dom';

/**
 * Runs `toggle`, which shows or hides the text of a password field, and focuses the field. Its caret or selection stays,
 * although the browser moves the caret to the start when the type of the field changes.
 */
export function togglePassword(field: HTMLInputElement, toggle: () => void): void {
  const { selectionStart, selectionEnd, selectionDirection } = field;
  flushSync(toggle);
  field.focus();
  // Reading a size applies the new type first. Otherwise, the caret would still move after a click.
  void field.offsetWidth;
  field.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? undefined);
}
