/*
 * Brings the window back to a recorded place in a fixed order: context, channel or main view,
 * panel, and settings last. Each step compares the store with the entry and acts only on a
 * difference, reading the state afresh because earlier steps change it. The work ends early when a
 * question about unsaved edits is pending, when the context switch hasn't completed, or when the
 * person moved on during a load.
 */
import { flushSync } from 'react-dom';
import type { Message } from '@/lib/records/messages';
import { openChannel } from '@/store/conversations/channels';
import { openThread } from '@/store/conversations/threads';
import { openMainViewId, placeView } from '@/store/main-views';
import {
  closePanel,
  currentPanel,
  openActivityPanel,
  openAgentColumn,
  openMainView,
  openMembersPanel,
  openPanel,
  restorePanelBack,
} from '@/store/panels';
import { columnHasEdits, leaveColumnForm } from '@/store/place/column-form';
import { contextKey } from '@/store/place/context';
import { awaitPlace } from '@/store/place/late-places';
import { switchContext } from '@/store/session/orgs';
import { getApi, getState } from '@/store/state';
import type { Leaving } from '@/ui/unsaved';
import { closeSettings, openSettings } from '@/ui/window-events';
import { type NavEntry, type NavPanel, samePanelRef } from './nav-entries';

/**
 * A type guard, so callers can use the id as a string afterwards; null and undefined match no
 * channel.
 */
const hasChannel = (id: string | null | undefined): id is string =>
  getState().channels.some((channel) => channel.id === id);
const hasAgent = (id: string) => getState().agents.some((agent) => agent.id === id);

async function findThreadRoot(rootId: string, channelId: string): Promise<Message | null> {
  const isRoot = (message: Message) => message.id === rootId;
  const { threads, lists } = getState();
  const loaded = threads[rootId]?.items.find(isRoot) ?? lists[channelId]?.items.find(isRoot);
  if (loaded) return loaded;
  const load = async (query: { thread_root_id?: string; around?: string; limit: number }) =>
    (await getApi()?.listMessages(channelId, query))?.find(isRoot);
  try {
    // The second request is made only if the first one doesn't return the root.
    const root =
      (await load({ thread_root_id: rootId, limit: 100 })) ?? (await load({ around: rootId, limit: 1 }));
    // A message with a thread_root_id is itself a reply, so it can't serve as a root.
    return root && !root.thread_root_id ? root : null;
  } catch {
    // A failed request is treated like a missing message: no thread opens, and the rest of the
    // place is still restored.
    return null;
  }
}

const NO_PUSH = { push: false };

/** Returns false if the person went elsewhere or began to write while the thread was being loaded. */
async function openNavThread(panel: NavPanel, entry: NavEntry): Promise<boolean> {
  const channelId = [panel.channelId, entry.channelId].find(hasChannel);
  // Must come before the load, so that whatever the person does during the wait is noticed.
  const isAwaited = awaitPlace();
  const root = channelId && (await findThreadRoot(panel.id, channelId));
  if (!isAwaited()) return false;
  // Not awaited: the place counts as reached once the panel is open, even if its messages are still loading.
  if (root) void openThread(root, NO_PUSH);
  return true;
}

function openNavPanel({ kind, id }: NavPanel) {
  switch (kind) {
    case 'profile':
      if (hasAgent(id)) openAgentColumn(id);
      return;
    case 'activity':
      if (hasAgent(id)) openActivityPanel(id, NO_PUSH);
      return;
    case 'members':
      if (hasChannel(id)) openMembersPanel(id, NO_PUSH);
      return;
    default:
      openPanel({ kind, id }, NO_PUSH);
  }
}

/** Renders immediately, because the state names the opened section of the settings only after rendering. */
const showSettings = (section: string | null): Leaving =>
  flushSync(() => (section === null ? closeSettings() : openSettings(section)));

/**
 * Restores a place as far as it still exists. Returns `asked` if the person must first decide about unsaved edits, and
 * `left` if they went elsewhere or began to write.
 */
export async function applyNavEntry(entry: NavEntry): Promise<'done' | 'asked' | 'left'> {
  // A function and not a value, because it is asked again after the switch.
  const isOtherContext = () => contextKey(getState().contextOrgId) !== entry.ctx;
  const switched = isOtherContext();
  const before = getState();
  const { settingsOpen } = before;
  const panelChanges = entry.panel !== null && !samePanelRef(currentPanel(before), entry.panel);
  if ((switched || panelChanges) && columnHasEdits()) {
    // Starts again from the top once the edits are dealt with, since the state may have changed by
    // then.
    leaveColumnForm(() => void applyNavEntry(entry));
    return 'asked';
  }
  if (settingsOpen !== null && settingsOpen !== entry.settings) {
    // Before a switch the settings are closed altogether; the last step opens the entry's section
    // in the new context.
    if (showSettings(switched ? null : entry.settings) === 'asked') return 'asked';
  }
  if (switched) {
    await switchContext(entry.ctx === contextKey(null) ? null : entry.ctx);
    const { loading, switchingTo } = getState();
    // Without this stop, the channel and panel of the entry would be applied to a context that
    // isn't the entry's or is still loading.
    if (isOtherContext() || loading || switchingTo !== null) return 'done';
  }

  const state = getState();
  if (hasChannel(entry.channelId)) {
    // The channel can already be the active one and yet be covered by a main view, so comparing
    // ids alone wouldn't bring it back.
    const uncover = entry.view === 'channel' && openMainViewId(state) !== null;
    if (switched || uncover || state.activeChannelId !== entry.channelId) openChannel(entry.channelId);
  } else if (entry.view === 'channel' && entry.channelId !== null) return 'done';
  if (entry.view !== 'channel' && placeView(getState()) !== entry.view) openMainView(entry.view);

  const open = currentPanel(getState());
  if (!samePanelRef(open, entry.panel)) {
    if (open) closePanel();
    if (entry.panel?.kind === 'thread') {
      if (!(await openNavThread(entry.panel, entry))) return 'left';
    } else if (entry.panel) openNavPanel(entry.panel);
  }
  // The panel may not have opened, for example because its agent no longer exists. The way back
  // belongs to this panel only, so it is restored only if the panel is there.
  if (entry.panel && samePanelRef(currentPanel(getState()), entry.panel)) restorePanelBack(entry.back);

  if (entry.settings !== null && getState().settingsOpen !== entry.settings) {
    if (showSettings(entry.settings) === 'asked') return 'asked';
  }
  return 'done';
}
