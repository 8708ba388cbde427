/*
 * Records the window's focus in the state and, while the window has it, starts the inbox and
 * run-error refreshes without waiting for them.
 */
import { bump } from 'bolm-ui/bump';
import { loadRunErrors } from '@/store/agents/runs';
import { markVisibleChannelRead } from '@/store/conversations/channels';
import { refreshBadge } from '@/store/inbox/badge';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { loadThreadList } from '@/store/inbox/thread-inbox';
import { getState, setState } from '../state';

/** Called when the window gets or loses the focus. */
export function onWindowFocus(focused: boolean): void {
  // Must be read before `setState` overwrites the old value. A repeated focus event doesn't count
  // as coming back.
  const cameBack = focused && !getState().focused;
  setState({ focused });
  if (cameBack) bump();
  if (!focused) return;
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  markVisibleChannelRead();
}
