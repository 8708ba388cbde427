import { useState } from 'react';
import type { BoardCard, BoardStation } from '@/lib/records/board';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { toastFailure } from '@/ui/use-request';
import { useBoardChanges, useRetries } from './use-board-cards';

const RELOAD_MS = 400;

interface Matter {
  /** Undefined until the board is loaded; null if it has no such card. */
  card?: BoardCard | null;
  stations?: BoardStation[];
  /** Why the first load of the board failed. */
  failure?: unknown;
}

/** Loads a card together with its history. Only the newest request counts. */
export function useMatter(cardId: string) {
  const [matter, setMatter] = useState<Matter>({});

  /** Never rejects. If the card or its history fails to load, the previous content stays. */
  const { load } = useLoad(cardId, async (isLatest) => {
    const [board, history] = await Promise.allSettled([
      getApi()!.listBoard(),
      getApi()!.boardHistory(cardId),
    ]);
    if (!isLatest()) return;
    if (board.status === 'rejected' && matter.card === undefined) {
      return setMatter({ failure: board.reason });
    }
    const found = board.status === 'fulfilled' && board.value.find(({ id }) => id === cardId);
    setMatter((now) => ({
      card: board.status === 'fulfilled' ? found || null : now.card,
      stations: history.status === 'fulfilled' ? history.value : (now.stations ?? []),
    }));
    if (board.status === 'rejected') toastFailure('board.loadFailed', board.reason);
  });
  useBoardChanges(load, RELOAD_MS);
  useRetries(matter.failure, load);
  const retry = () => {
    setMatter({});
    void load();
  };
  return { ...matter, load, retry };
}
