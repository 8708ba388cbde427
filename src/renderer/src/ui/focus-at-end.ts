/** Focuses a field with the caret after its text. By default, the caret would be before it. */
export function focusAtEnd(field: HTMLInputElement | HTMLTextAreaElement): void {
  field.focus({ preventScroll: true });
  field.setSelectionRange(field.value.length, field.value.length);
}
