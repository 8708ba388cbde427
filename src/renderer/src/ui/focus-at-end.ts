/** To go on where the text ends; by itself a field begins at its start. */
export function focusAtEnd(field: HTMLInputElement | HTMLTextAreaElement): void {
  field.focus({ preventScroll: true });
  field.setSelectionRange(field.value.length, field.value.length);
}
