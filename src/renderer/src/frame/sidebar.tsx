/*
 * Puts together the whole sidebar: history buttons and context switcher, search button, lists,
 * notice and footer. Sidebar shows a skeleton until the store has loaded and only then mounts
 * SidebarLists, which reads channels, agents and live runs and splits them into sections. Clicks
 * on channel rows go straight to openChannel, while creating things, settings and search go
 * through callbacks from the parent. Two hooks work beside the rendering: one scrolls the current
 * row into view, the other listens for the search shortcut on the window.
 */
import { AvatarStack } from 'bolm-ui/avatar';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { SidebarItem, type SidebarItemProps, SidebarSection, SidebarSkeleton } from 'bolm-ui/sidebar';
import { memo, type ReactNode, type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { pendingGuideAgent, withoutGuide } from '@/store/agents/agents';
import { openChannel } from '@/store/conversations/channels';
import { channelInPlace } from '@/store/place/visibility';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { latinKey } from '@/ui/latin-key';
import { useAgentsIndex } from '@/ui/people';
import { shortcutLabel } from '@/ui/platform';
import { useRowFocus } from '@/ui/row-focus';
import { useLiveRuns } from './agent-doing';
import { ContextSwitcher } from './context-switcher';
import { NavHistoryButtons } from './nav-history-buttons';
import { OnboardingResumeRow } from './onboarding/resume-row';
import { SidebarAgentRow, SidebarGuideRow } from './sidebar-agents';
import { SidebarAreas } from './sidebar-areas';
import { SidebarFooter } from './sidebar-footer';
import { groupChannels } from './sidebar-model';
import './texts';
import './sidebar.css';

interface SidebarProps {
  /** Shown above the footer. */
  notice: ReactNode;
  onNewAgent: () => void;
  onNewChannel: () => void;
  onSettings: () => void;
  onPalette: () => void;
}

/**
 * What a conversation row needs beyond a plain item. Place sets the unread mark, the accessible
 * name and the click itself.
 */
interface PlaceProps extends SidebarItemProps {
  channel: Channel;
  label: string;
}

/**
 * The caller's props are spread first, so the ones written out after them win. An unread or
 * onClick passed in would have no effect.
 */
const Place = ({ channel, label, ...item }: PlaceProps) => (
  <SidebarItem
    {...item}
    data-row
    label={label}
    unread={channel.unread_count > 0}
    aria-label={channel.unread_count > 0 ? `${label}, ${translate('org.unreadDot')}` : undefined}
    onClick={() => openChannel(channel.id)}
  />
);

/**
 * The row gets a boolean rather than the current id, so that a switch of channel renders only the
 * rows whose mark changes. With 300 channels, going from one to another touches two rows.
 */
const ChannelRow = memo(({ channel, current }: { channel: Channel; current: boolean }) => (
  <Place icon="hash" channel={channel} label={channel.name} current={current} />
));

/** Memoised, because there can be hundreds of channels and the sidebar renders whenever an agent reports progress. */
const ChannelRows = memo(({ channels, currentId }: { channels: Channel[]; currentId: string | null }) =>
  channels.map((channel) => (
    <ChannelRow key={channel.id} channel={channel} current={channel.id === currentId} />
  )),
);

/**
 * Shows a conversation between two agents under both their names and avatars. Only the first two
 * members count, and an agent that the index doesn't know is named "?".
 */
function TalkRow({ channel, current }: { channel: Channel; current: boolean }) {
  const { byId } = useAgentsIndex();
  const [a, b] = channel.members.map(({ id }) => ({ id, name: byId.get(id)?.name ?? '?' }));
  return (
    <Place
      className="side-pair"
      channel={channel}
      icon={
        <AvatarStack>
          {[a, b].map((member) => (
            <AgentAvatar key={member?.id} agentId={member?.id} size={16} still />
          ))}
        </AvatarStack>
      }
      label={translate('nav.pair', { a: a?.name, b: b?.name })}
      current={current}
    />
  );
}

/** Returns the conversation whose row is marked. Unlike other areas, the modules don't unmark the one behind them. */
const markedChannel = (state: AppState) => channelInPlace({ ...state, modulesOpen: false });

/** Scrolls to the row of a conversation that was opened from elsewhere, but never while the focus is in the list. */
function useCurrentInSight(list: RefObject<HTMLElement | null>, currentId: string | null): void {
  // Runs after the DOM has been updated but before the browser paints, so aria-current is already
  // on the new row and the list doesn't visibly jump.
  useLayoutEffect(() => {
    // Focus inside the list means that the person is working there, and scrolling would move the
    // rows under them.
    if (currentId === null || list.current?.contains(document.activeElement)) return;
    // With "nearest", a row that is already fully visible causes no scrolling.
    list.current?.querySelector('[data-row][aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [list, currentId]);
}

/** Returns whether the main view has a search field, to which Command+F or Control+F moves the focus. */
const hasOwnSearch = () => document.querySelector('.ar-find')?.closest('[inert]') === null;

/** Opens the search with Command or Control and K or F. Both modifiers work on every platform. */
function usePaletteShortcut(onPalette: () => void): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      // Combinations with Alt or Shift are left alone, so Control+Shift+K doesn't open the search.
      if (!(event.metaKey || event.ctrlKey) || event.altKey || event.shiftKey) return;
      const key = latinKey(event);
      // K always goes on, F only if the main view has no usable search field. hasOwnSearch
      // compares with null for this reason: without a field the result is undefined, and a field
      // inside an inert part yields that part, so both count as no search.
      if (key !== 'k' && (key !== 'f' || hasOwnSearch())) return;
      // Comes before the dialog check, so that the browser's own action for these keys is also
      // held back while a dialog is open.
      event.preventDefault();
      if (!isDialogOpen()) onPalette();
    };
    window.addEventListener('keydown', onKeyDown);
    // Has to be given the same function that was added, or old listeners would pile up and call
    // outdated callbacks.
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [onPalette]);
}

/**
 * Mounted only once loading is over, so it can take empty lists at face value, for example to
 * offer a row for the first agent.
 */
function SidebarLists({ onNewAgent, onNewChannel }: Pick<SidebarProps, 'onNewAgent' | 'onNewChannel'>) {
  const list = useRef<HTMLElement>(null);
  const moveFocus = useRowFocus(list);
  const channels = useStore((state) => state.channels);
  const agents = useStore((state) => state.agents);
  const pulses = useStore((state) => state.pulses);
  // Computed as if the modules were closed, so the conversation behind them stays marked.
  const currentId = useStore(markedChannel);
  const awaitedId = useStore((state) => state.awaitedAgentId);
  // Uses the state as it is, with modulesOpen left in, unlike the marked id above.
  useCurrentInSight(list, useStore(channelInPlace));
  const runs = useLiveRuns();
  // Keeps the same rooms array until the channels change. ChannelRows is memoised on that array,
  // so grouping anew on each render would make it render on every pulse of an agent.
  const { rooms, dms, talks } = useMemo(() => groupChannels(channels), [channels]);
  const guide = pendingGuideAgent(agents);
  // The guide has a row of its own above the others and is left out here. If it is the only agent,
  // this list is empty and the row for a new agent appears below it.
  const listed = useMemo(() => withoutGuide(agents), [agents]);

  // Collects what an agent's row needs, for the guide as well as for the others. An agent without
  // a direct message still gets a row, with no dmId or time and an unread count of 0. An agent
  // whose conversation is awaited is active at once, even before that conversation exists.
  const rowOf = (agent: Agent) => {
    const dm = dms.get(agent.id);
    const opening = agent.id === awaitedId;
    return {
      agent,
      run: runs.get(agent.id),
      dmId: dm?.id,
      opening,
      active: opening || (dm !== undefined && dm.id === currentId),
      unread: dm?.unread_count ?? 0,
      pulse: pulses[agent.id] ?? 0,
      time: dm?.last_message_at,
    };
  };

  return (
    <nav
      ref={list}
      className="side-scroll side-fade bw-scroll"
      aria-label={translate('nav.lists')}
      onKeyDown={moveFocus}
    >
      <OnboardingResumeRow />
      <SidebarAreas />
      <SidebarSection
        title={translate('nav.channels')}
        addLabel={translate('nav.newChannel')}
        onAdd={onNewChannel}
        tour="channels"
      >
        <ChannelRows channels={rooms} currentId={currentId} />
      </SidebarSection>
      <SidebarSection
        title={translate('nav.dms')}
        addLabel={translate('nav.newAgent')}
        onAdd={onNewAgent}
        tour="agents"
      >
        {guide && <SidebarGuideRow {...rowOf(guide)} />}
        {listed.map((agent) => (
          <SidebarAgentRow key={agent.id} {...rowOf(agent)} />
        ))}
        {listed.length === 0 && (
          <SidebarItem data-row icon="plus" label={translate('nav.newAgent')} onClick={onNewAgent} />
        )}
      </SidebarSection>
      {talks.length > 0 && (
        <SidebarSection title={translate('nav.agentTalk')}>
          {talks.map((channel) => (
            <TalkRow key={channel.id} channel={channel} current={channel.id === currentId} />
          ))}
        </SidebarSection>
      )}
    </nav>
  );
}

export function Sidebar({ notice, onNewAgent, onNewChannel, onSettings, onPalette }: SidebarProps) {
  const loading = useStore((state) => state.loading);
  const agents = useStore((state) => state.agents);
  // Leaves the guide out, so the footer's summary doesn't count it as a working or failed agent.
  const listed = useMemo(() => withoutGuide(agents), [agents]);
  // Registered here rather than in the lists, so the shortcut also works while the skeleton is
  // shown.
  usePaletteShortcut(onPalette);
  return (
    <aside className="sidebar">
      <div className="side-bar">
        <div className="d1-side-title">
          <NavHistoryButtons />
        </div>
        <div className="d1-side-head">
          <ContextSwitcher onSettings={onSettings} />
        </div>
      </div>
      <button
        type="button"
        className="side-search"
        data-tour="search"
        aria-label={translate('nav.search')}
        aria-keyshortcuts="Meta+K Control+K"
        onClick={onPalette}
      >
        <Icon name="search" size={14} />
        <span>{translate('d1.searchJump')}</span>
        <Kbd>{shortcutLabel('⌘K')}</Kbd>
      </button>
      {loading ? (
        <div className="side-scroll">
          <SidebarSkeleton />
        </div>
      ) : (
        <SidebarLists onNewAgent={onNewAgent} onNewChannel={onNewChannel} />
      )}
      {notice}
      <SidebarFooter agents={listed} onSettings={onSettings} />
    </aside>
  );
}
