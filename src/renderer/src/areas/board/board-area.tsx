/*
 * Shows the board of cards, or the page of a single matter as long as `boardMatter` in the store
 * is not null.
 */
import { useStore } from '@/store/state';
import { BoardView } from './board-view';
import type { ConversationParts } from './conversation-parts';
import { BoardMatterPage } from './matter-page';
import './texts';
import './board.css';
import './matter.css';

export function BoardArea({ parts }: { parts: ConversationParts }) {
  const matter = useStore((state) => state.boardMatter);
  // The key mounts a new page for each matter, so no local state carries over from the previous
  // one.
  return matter === null ? <BoardView /> : <BoardMatterPage key={matter} cardId={matter} parts={parts} />;
}
