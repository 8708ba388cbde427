import { BoardArea } from '@/areas/board/board-area';
import { RunActivityBar } from '@/conversation/activity/run-activity-bar';
import { InactiveAgentNote } from '@/conversation/inactive-agent-note';
import { MessageStream } from '@/conversation/list/message-stream';
import { StationResizer } from '@/frame/resizers';

const PARTS = {
  Stream: MessageStream,
  Activity: RunActivityBar,
  InactiveNote: InactiveAgentNote,
  Resizer: StationResizer,
};

/** The board, together with the parts of a conversation that it shows. */
export const BoardPage = () => <BoardArea parts={PARTS} />;
