/*
 * Keeps the folds of the board's columns in component state and in page storage, under a key for
 * each context. Stored text is checked when read, and a toggle updates both places.
 */
import { isRecord } from 'bolm-ui/fields';
import { useState } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import type { BoardState } from '@/lib/records/board';
import { BOARD_STATES } from './cards';

type Fold = 'open' | 'closed';
/** Contains only the columns that the person folded or unfolded against the board's default. */
type Folds = Partial<Record<BoardState, Fold>>;

export function readFolds(text: string | null): Folds {
  try {
    const stored: unknown = JSON.parse(text ?? '{}');
    if (!isRecord(stored)) return {};
    return Object.fromEntries(
      BOARD_STATES.flatMap((state) =>
        stored[state] === 'open' || stored[state] === 'closed' ? [[state, stored[state]]] : [],
      ),
    );
  } catch {
    // Text that isn't valid JSON counts as no stored folds, so the board's defaults apply.
    return {};
  }
}

export function useBoardFolds(context: string) {
  const key = `bolm.board.folds.${context}`;
  const [folds, setFolds] = useState(() => readFolds(readStored(key)));
  const isFolded = (state: BoardState, byDefault: boolean) =>
    folds[state] ? folds[state] === 'closed' : byDefault;
  const toggle = (state: BoardState, byDefault: boolean) => {
    const { [state]: _old, ...others } = folds;
    const folded = !isFolded(state, byDefault);
    // For a column open by default, the first toggle stores `closed`. The second gives `folded ===
    // byDefault`, so the entry is removed and the column follows the default again, even if that
    // changes later.
    const next: Folds = folded === byDefault ? others : { ...others, [state]: folded ? 'closed' : 'open' };
    setFolds(next);
    writeStored(key, JSON.stringify(next));
  };
  return { isFolded, toggle };
}
