import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { clearDraft, loadDraft, moveDraft, saveDraft } from './drafts';
import type { Field } from './use-field';

type Written = Pick<Field, 'text' | 'setText' | 'selection'>;

const SAVE_DELAY_MS = 400;
/** Whoever writes without a pause loses no more than this in a crash. */
const LONGEST_DELAY_MS = 2_000;

/**
 * Keeps the unsent text of each place, together with what was begun at another one. `touch` is called with every change,
 * `clear` after sending.
 */
export function useDraft(field: Written, userId: string | undefined, place: string, begunAt?: string) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** When the oldest change was made that isn't saved yet. */
  const unsavedSince = useRef<number>(undefined);
  const shown = useRef<string>(undefined);
  /** What the place holds, as far as this field knows. */
  const kept = useRef('');

  const save = useCallback(() => {
    clearTimeout(timer.current);
    unsavedSince.current = undefined;
    // An agent's question can stand in a channel and in its thread: the field that is left alone says nothing new.
    saveDraft(userId, place, field.text() === kept.current ? loadDraft(userId, place) : field.text());
    kept.current = field.text();
  }, [field, userId, place]);

  // Before the first paint: the draft is there with the field, not a moment later.
  useLayoutEffect(() => {
    if (begunAt) moveDraft(userId, begunAt, place);
    const draft = loadDraft(userId, place);
    // The service may say late who the person is, or make a conversation late: they write on where they were, below what
    // had waited for them.
    const stays = shown.current === place || (begunAt && shown.current === begunAt);
    shown.current = place;
    kept.current = draft;
    const behind = stays ? field.text().length - field.selection().end : 0;
    if (!stays || draft !== field.text()) field.setText(draft, draft.length - behind);
    return save;
  }, [field, userId, place, begunAt, save]);

  useEffect(() => {
    // A page that goes away runs no clean-up.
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
