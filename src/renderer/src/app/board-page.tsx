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

/** Renders the board. `PARTS` are the components for showing a conversation beside it. */
export const BoardPage = () => <BoardArea parts={PARTS} />;
