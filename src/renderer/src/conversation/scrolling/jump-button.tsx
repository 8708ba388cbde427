/*
 * Shows the way back to the newest message: the visibility and the unread count come straight from
 * the follow state, and a click is left to `onJump`.
 */
import { JumpPill } from 'bolm-ui/chat/jump-pill';
import { translate } from '@/lib/texts/translate';
import { shortcutLabel } from '@/ui/platform';
import type { FollowState } from './follow-state';

export const JumpButton = ({ state, onJump }: { state: FollowState; onJump: () => void }) => (
  <div className="chat-jump">
    <JumpPill
      visible={state.visible}
      count={state.unread}
      label={translate('chat.jumpLatestShort')}
      countLabel={translate('chat.newMessages', { n: state.unread })}
      shortcut={shortcutLabel('⌘↓')}
      onClick={onJump}
    />
  </div>
);
