import type { SpokenPlace } from './spoken-place';
import { changeBetween } from './text-change';
import type { Field } from './use-field';

/** Returns the caret's new index after spoken words were corrected: a caret in the third word stays in the third. */
function caretAtSameWord(last: string, next: string, caret: number): number {
  const before = last.slice(0, caret).split(' ');
  const words = next.split(' ').slice(0, before.length);
  const end = words.join(' ').length;
  if (/^(\s|$)/.test(last.slice(caret))) return end;
  return Math.min(end, end - words.at(-1)!.length + before.at(-1)!.length);
}

/**
 * Puts the text with the spoken words into the field, so that undo can remove them. The caret follows them, or else
 * stays at its own word, and the text around it doesn't move on the screen.
 */
export function putSpoken(field: Field, { text, at }: SpokenPlace, follows: boolean): void {
  const [element, last] = [field.ref.current, field.text()];
  if (!element) {
    field.setText(text);
    return;
  }
  // Setting the selection again would interrupt a person who is still extending it.
  if (text === last && !follows) return;
  const { selectionStart, selectionEnd, selectionDirection, scrollTop, scrollHeight } = element;
  const { start, end, insert } = changeBetween(last, text, at.end);
  const moved = (caret: number) => {
    if (follows) return at.end;
    if (caret <= start) return caret;
    // A selection that ends right after the changed words belongs to them. A caret there belongs to the later text.
    const isAmongThem = caret < end || (caret === end && selectionStart < end);
    return isAmongThem
      ? Math.min(at.end, caretAtSameWord(last, text, caret))
      : caret + text.length - last.length;
  };
  const isHere = document.activeElement === element;
  if (text !== last) {
    if (isHere) field.replace(start, end, insert);
    else field.setText(text);
  }
  element.setSelectionRange(moved(selectionStart), moved(selectionEnd), selectionDirection);
  // While the person types a mention, the list of names stays open: otherwise, Enter would send the unfinished name.
  if (follows) field.closeMention();
  else if (isHere) field.moved();
  const isBehind = moved(selectionStart) > start && (follows || selectionStart >= end);
  const above = isBehind ? element.scrollHeight - scrollHeight : 0;
  element.scrollTop = scrollTop + above;
}
