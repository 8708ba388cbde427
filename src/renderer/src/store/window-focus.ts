/*
 * Records whether the window has focus and, on gaining it, refreshes counts, threads and run
 * errors and marks the visible channel as read.
 */
import { bump } from 'bolm-ui/bump';
import { refreshBadge } from './badge';
import { readVisibleChannel } from './channels';
import { refreshContextUnread } from './context-unread';
import { loadRunErrors } from './runs';
import { getState, setState } from './state';
import { loadThreadList } from './thread-inbox';

/** The window gained or lost the person's attention. */
export function onWindowFocus(focused: boolean): void {
  // Must be read before the state is overwritten, or no return would be noticed.
  const cameBack = focused && !getState().focused;
  setState({ focused });
  if (cameBack) bump();
  if (!focused) return;
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  readVisibleChannel();
}
