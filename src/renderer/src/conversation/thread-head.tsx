/*
 * Draws the header of a thread: its title, a link to where it belongs, the actions and the close
 * button. `ThreadHead` passes the channel down to `Place` and `ThreadActions`, and leaves both out
 * while the channel is unknown. Which actions appear depends on the agents in the channel and on
 * whether the main area already shows that channel. Whether the context section is open is the
 * parent's state, handed through as `ContextToggle`.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useState } from 'react';
import { compactContext, useCompactions } from '@/context-usage/compactions';
import { ContextResetDialog, useChannelAgents } from '@/context-usage/context-actions';
import type { Channel, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { topicLabel } from '@/rules/labels';
import { closePanel } from '@/store/panels';
import { channelInPlace } from '@/store/place/visibility';
import { useStore } from '@/store/state';
import { PanelBackButton } from '@/ui/panel-back-button';
import { isAgentPairDm } from '@/ui/people';
import { goToPlace, PlaceLink } from '@/ui/place-link';
import { CallButton } from '@/voice/call-button';

/** Returns whether the main area shows something other than the thread's channel. */
const useIsAway = (channelId: string): boolean => useStore((state) => channelInPlace(state) !== channelId);

function Place({ channel, rootId }: { channel: Channel; rootId: string }) {
  const link = (label: string) => (
    <PlaceLink channelId={channel.id} messageId={rootId}>
      {label}
    </PlaceLink>
  );
  // A direct message needs neither the lead words nor the "#" before its name.
  if (channel.kind === 'dm') return <p className="thread-place">{link(channel.name)}</p>;
  // Only the name should be a link, so the sentence is translated with a NUL character as the name
  // and cut there. A text such as "in #{name}" yields "in #", and the closing "#" is dropped
  // because the link's label brings its own. Words that a translation puts after the name are not
  // shown.
  const lead = translate('thread.in', { name: '\0' }).split('\0')[0]!.replace(/#$/, '');
  return (
    <p className="thread-place">
      {lead}
      {link(`#${channel.name}`)}
    </p>
  );
}

interface ContextToggle {
  shown: boolean;
  onToggle: () => void;
}

interface ThreadActionsProps {
  channel: Channel;
  rootId: string;
  /**
   * Holds back the call button alone; the menu works without the first message.
   */
  rootLoaded: boolean;
  context: ContextToggle;
}

function ThreadActions({ channel, rootId, rootLoaded, context }: ThreadActionsProps) {
  const [resetting, setResetting] = useState(false);
  const away = useIsAway(channel.id);
  const agents = useChannelAgents(channel);
  // The hook returns a function, which is called here at once during rendering to read the state
  // for this thread.
  const compacting = useCompactions(channel.id, rootId)();
  const openIn = translate(channel.kind === 'dm' ? 'thread.openInDm' : 'thread.openInChannel');
  const open = () => void goToPlace({ channelId: channel.id, messageId: rootId });
  // Without agents to act on, or in a direct message between agents, the menu has no use: just the
  // button that opens the place remains, and only while the person is elsewhere. This return must
  // stay below the hooks, since React needs them to run in the same order on each render.
  if (isAgentPairDm(channel) || agents.length === 0) {
    return away && <IconButton icon="arrowRight" label={openIn} tipSide="bottom" onClick={open} />;
  }
  return (
    <>
      {rootLoaded && (
        <CallButton
          target={{ kind: 'thread', channelId: channel.id, rootId }}
          label={translate('voiceChat.threadHint')}
        />
      )}
      <Menu
        align="end"
        trigger={<IconButton icon="more" label={translate('context.moreThread')} tipSide="bottom" />}
      >
        {away && (
          <>
            <MenuItem icon="arrowRight" onSelect={open}>
              {openIn}
            </MenuItem>
            <MenuSeparator />
          </>
        )}
        <MenuItem icon="info" onSelect={context.onToggle}>
          {translate(context.shown ? 'context.hide' : 'context.show')}
        </MenuItem>
        <MenuSeparator />
        <MenuItem icon="refresh" onSelect={() => setResetting(true)}>
          {translate('context.startOverMenu')}
        </MenuItem>
        <MenuItem
          icon="minimize"
          disabled={compacting}
          onSelect={() => void compactContext(channel.id, rootId)}
        >
          {translate(compacting ? 'context.compacting' : 'context.compactMenu')}
        </MenuItem>
      </Menu>
      {resetting && (
        <ContextResetDialog channel={channel} threadRootId={rootId} onClose={() => setResetting(false)} />
      )}
    </>
  );
}

interface ThreadHeadProps {
  rootId: string;
  root: Message | undefined;
  channel: Channel | undefined;
  context: ContextToggle;
}

/**
 * `root` and `channel` may both be undefined during loading. The title then falls back to the
 * general one, and the back and close buttons still work, so the panel can always be left.
 */
export const ThreadHead = ({ rootId, root, channel, context }: ThreadHeadProps) => (
  <header className="thread-head">
    <PanelBackButton />
    <div className="thread-titles">
      <h2>{topicLabel(root) ?? translate('thread.title')}</h2>
      {channel && <Place channel={channel} rootId={rootId} />}
    </div>
    {channel && (
      <ThreadActions channel={channel} rootId={rootId} rootLoaded={root !== undefined} context={context} />
    )}
    <IconButton icon="x" label={translate('close')} tipSide="bottom" onClick={closePanel} />
  </header>
);
