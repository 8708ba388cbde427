import { useCallback, useRef, useState } from 'react';
import { currentPersonId } from '@/store/place/context';
import { useStore } from '@/store/state';
import { findDraft } from './drafts';
import { useDraft } from './use-draft';

/** Reads the fields of a card, which are kept together as one text. */
export function readKeptFields<Value = string>(text: string): Record<string, Value> {
  try {
    return JSON.parse(text || '{}');
  } catch {
    // The storage keeps only the beginning of a very long text, which is invalid JSON.
    return {};
  }
}

/** Keeps the text of a field outside the composer in the same way as a draft. */
export function useKeptText(place: string): readonly [text: string, write: (text: string) => void] {
  const userId = useStore(currentPersonId);
  const [text, setText] = useState(() => (userId ? findDraft(userId, place) : ''));
  const latest = useRef(text);
  const [field] = useState(() => ({
    text: () => latest.current,
    setText(next: string) {
      latest.current = next;
      setText(next);
    },
    selection: () => ({ start: latest.current.length, end: latest.current.length }),
  }));
  const { touch } = useDraft(field, userId, place);
  const write = useCallback(
    (next: string) => {
      field.setText(next);
      touch();
    },
    [field, touch],
  );
  return [text, write];
}
