import type { SpokenPlace } from './spoken-place';
import { changeBetween } from './text-change';
import type { Field } from './use-field';

/**
 * Puts the text with the spoken words into the field, so that undo takes them back. The caret follows them, or else
 * stays beside its own words; what the person sees around it doesn't move.
 */
export function putSpoken(field: Field, { text, at }: SpokenPlace, follows: boolean): void {
  const [element, last] = [field.ref.current, field.text()];
  if (!element) {
    field.setText(text);
    return;
  }
  const { selectionStart, selectionEnd, scrollTop, scrollHeight } = element;
  const { start, end, insert } = changeBetween(last, text, at.end);
  const moved = (caret: number) => {
    if (follows) return at.end;
    return caret <= start ? caret : Math.max(start + insert.length, caret + text.length - last.length);
  };
  const isHere = document.activeElement === element;
  if (text !== last) {
    if (isHere) field.replace(start, end, insert);
    else field.setText(text);
  }
  element.setSelectionRange(moved(selectionStart), moved(selectionEnd));
  // A name that the person is typing beside them is still to be chosen: Enter would send it unfinished.
  if (follows) field.closeMention();
  else if (isHere) field.moved();
  const above = moved(selectionStart) > start ? element.scrollHeight - scrollHeight : 0;
  element.scrollTop = scrollTop + above;
}
