import { signal } from 'bolm-ui/refresh';
import { refreshBadge } from './badge';
import { openChannel } from './channels';
import { refreshContextUnread } from './context-unread';
import { keptUnread } from './kept-unread';
import { loadRunErrors } from './runs';
import { getState, setState } from './state';
import { loadThreadList } from './thread-inbox';
import { visibilityInput, visibleConversation } from './visibility';

/** The window gained or lost the person's attention. */
export function onWindowFocus(focused: boolean): void {
  const returned = focused && !getState().focused;
  setState({ focused });
  if (returned) signal.bump();
  if (!focused) return;
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  readVisibleChannel();
}

/** What became unread while nobody looked is read once the person sees it again. */
export function readVisibleChannel(): void {
  const state = getState();
  const view = visibleConversation(visibilityInput(state));
  const channel = view?.main && state.channels.find((entry) => entry.id === view.channel_id);
  if (channel && channel.unread_count > 0 && !keptUnread.has(channel.id)) openChannel(channel.id);
}
