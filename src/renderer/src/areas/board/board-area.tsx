import { BoardView } from './board-view';
import './texts';
import './board.css';

export function BoardArea() {
  return <BoardView />;
}
