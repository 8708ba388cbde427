import { useEffect, useRef, useState } from 'react';
import type { LabeledMessage } from '@/lib/api/threads';
import { listLabeledMessages } from '@/store/inbox/labels';

const START = {
  entries: [] as LabeledMessage[],
  loading: true,
  loaded: false,
  hasMore: false,
  error: null as unknown,
};

/** Loads the messages with any of the labels, page by page. For other labels, the component must be remounted. */
export function useLabeledMessages(labels: string[]) {
  const [list, setList] = useState(START);
  const busy = useRef(false);

  const load = async () => {
    if (busy.current) return;
    busy.current = true;
    setList((now) => ({ ...now, loading: true, error: null }));
    const before = list.entries.at(-1)?.message.created_at;
    try {
      const page = await listLabeledMessages(labels, before);
      setList(({ entries }) => {
        const known = new Set(entries.map(({ message }) => message.id));
        const more = page.messages.filter(({ message }) => !known.has(message.id));
        return {
          ...START,
          entries: [...entries, ...more],
          loading: false,
          loaded: true,
          hasMore: page.has_more,
        };
      });
    } catch (error) {
      setList((now) => ({ ...now, loading: false, loaded: true, error }));
    }
    busy.current = false;
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first page; the list's end requests the others
  useEffect(() => void load(), []);
  return { ...list, load };
}
