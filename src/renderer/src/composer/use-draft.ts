import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { clearDraft, loadDraft, moveDraft, saveDraft } from './drafts';
import type { Field } from './use-field';

type Written = Pick<Field, 'text' | 'setText' | 'selection'>;

const SAVE_DELAY_MS = 400;
/** The draft is saved after this time even if the person types without a pause, so that a crash loses little. */
const LONGEST_DELAY_MS = 2_000;

/**
 * Saves and restores the unsent text of each place. A draft that was begun in the place `begunAt` is moved to `place`.
 * Call `touch` on every change and `clear` after sending.
 */
export function useDraft(field: Written, userId: string | undefined, place: string, begunAt?: string) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** The time of the oldest unsaved change. */
  const unsavedSince = useRef<number>(undefined);
  const shown = useRef<string>(undefined);
  /** The draft that this field last loaded or saved. */
  const kept = useRef('');

  const save = useCallback(() => {
    clearTimeout(timer.current);
    unsavedSince.current = undefined;
    // A channel and a thread can show the same question, with the same draft. The field that the person hasn't changed
    // must not overwrite the text from the other one.
    saveDraft(userId, place, field.text() === kept.current ? loadDraft(userId, place) : field.text());
    kept.current = field.text();
  }, [field, userId, place]);

  // A layout effect, so that the draft appears together with the field.
  useLayoutEffect(() => {
    if (begunAt) moveDraft(userId, begunAt, place);
    const draft = loadDraft(userId, place);
    // The service may identify the person, or create the conversation, while they are writing. The caret then keeps its
    // distance from the end, since a saved draft may be added above their text.
    const stays = shown.current === place || (begunAt && shown.current === begunAt);
    shown.current = place;
    kept.current = draft;
    const behind = stays ? field.text().length - field.selection().end : 0;
    if (!stays || draft !== field.text()) field.setText(draft, draft.length - behind);
    return save;
  }, [field, userId, place, begunAt, save]);

  useEffect(() => {
    // A page that closes doesn't run React's clean-up functions.
    window.addEventListener('pagehide', save);
    return () => window.removeEventListener('pagehide', save);
  }, [save]);

  const touch = useCallback(() => {
    clearTimeout(timer.current);
    unsavedSince.current ??= Date.now();
    const left = unsavedSince.current + LONGEST_DELAY_MS - Date.now();
    timer.current = setTimeout(save, Math.min(SAVE_DELAY_MS, left));
  }, [save]);

  const clear = useCallback(() => {
    clearTimeout(timer.current);
    kept.current = '';
    clearDraft(userId, place);
  }, [userId, place]);

  return { touch, clear };
}
