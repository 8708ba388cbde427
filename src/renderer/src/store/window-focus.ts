import { refreshBadge } from './badge';
import { readVisibleChannel } from './channels';
import { refreshContextUnread } from './context-unread';
import { loadRunErrors } from './runs';
import { setState } from './state';
import { loadThreadList } from './thread-inbox';

/** The window gained or lost the person's attention. */
export function onWindowFocus(focused: boolean): void {
  setState({ focused });
  if (!focused) return;
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  readVisibleChannel();
}
