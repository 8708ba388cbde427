import { useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { markBoardCardDone, openBoardCard } from '@/store/board';
import { toastFailure } from '@/ui/use-request';
import type { TileActions } from './board-tile';

/** How long a tile shows its tick before the list is reloaded. */
const LEAVE_MS = 320;

export interface OpenTileMenu {
  card: BoardCard;
  x: number;
  y: number;
}

/** Returns the actions of tiles, and which cards are being marked as done. */
export function useTileActions(reload: () => Promise<unknown>) {
  const [leaving, setLeaving] = useState<readonly string[]>([]);
  const [menu, setMenu] = useState<OpenTileMenu | null>(null);
  // A second click can arrive before the first one has been rendered.
  const running = useRef(new Set<string>());

  const [actions] = useState<TileActions>(() => ({
    open: (card) => openBoardCard({ cardId: card.id, card }),
    menu: (card, at) => setMenu({ card, ...at }),
    done: async (card) => {
      if (running.current.has(card.id)) return;
      running.current.add(card.id);
      setLeaving((now) => [...now, card.id]);
      try {
        await markBoardCardDone(card);
        await new Promise((done) => setTimeout(done, LEAVE_MS));
        await reload();
      } catch (failure) {
        toastFailure('board.failed', failure);
      } finally {
        running.current.delete(card.id);
        setLeaving((now) => now.filter((id) => id !== card.id));
      }
    },
  }));
  return { actions, leaving, menu, closeMenu: () => setMenu(null) };
}
