import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { clearDraft, loadDraft, saveDraft } from './drafts';
import type { Field } from './use-field';

const SAVE_DELAY_MS = 400;

/** Keeps the unsent text of each place. `touch` is called with every change, `clear` after sending. */
export function useDraft(field: Field, userId: string | undefined, place: string) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const ownerless = useRef<string>(undefined);

  // Before the first paint: the draft is there with the field, not a moment later.
  useLayoutEffect(() => {
    // The service may say late who the person is: what they wrote until then is theirs.
    const written = userId && ownerless.current === place ? field.text() : '';
    ownerless.current = userId ? undefined : place;
    field.setText(written || (userId ? loadDraft(userId, place) : ''));
    return () => {
      clearTimeout(timer.current);
      if (userId) saveDraft(userId, place, field.text());
    };
  }, [field, userId, place]);

  useEffect(() => {
    // A page that goes away runs no clean-up.
    const save = () => userId && saveDraft(userId, place, field.text());
    window.addEventListener('pagehide', save);
    return () => window.removeEventListener('pagehide', save);
  }, [field, userId, place]);

  const touch = useCallback(() => {
    clearTimeout(timer.current);
    if (userId) timer.current = setTimeout(() => saveDraft(userId, place, field.text()), SAVE_DELAY_MS);
  }, [field, userId, place]);

  const clear = useCallback(() => {
    clearTimeout(timer.current);
    if (userId) clearDraft(userId, place);
  }, [userId, place]);

  return { touch, clear };
}
