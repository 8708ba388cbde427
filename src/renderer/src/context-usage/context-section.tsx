/*
 * Shows one row per known agent with the fill of its memory, and offers to compress or forget it.
 * `useContextUsage` supplies the numbers and `useCompactions` tells which agents are busy; both
 * follow events outside this component, so rows change without a click here. Compressing starts
 * directly from the row's menu, while forgetting first stores the agent's id, which opens the
 * confirmation dialog. Without data or known agents, the section renders nothing.
 */
import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { Meter } from 'bolm-ui/meter';
import { Skeleton } from 'bolm-ui/skeleton';
import { Spinner } from 'bolm-ui/spinner';
import { Tooltip } from 'bolm-ui/tooltip';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { ContextUsage } from '@/lib/records/conversations';
import type { Channel } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useKnownAgents } from '@/ui/known-agents';
import { SectionError } from '@/ui/section-states';
import { compactContext, useCompactions } from './compactions';
import { ContextResetDialog } from './context-actions';
import { contextFill, contextPercentLabel, contextTip, contextUsageLine } from './usage';
import { useContextUsage } from './use-context-usage';
import './context-section.css';

/**
 * Both thresholds are fractions on the scale of `contextFill`, which runs from 0 to 1, and belong
 * to the `limit={1}` of the meter. They must change together with that scale.
 */
const WARN = 0.7;
const FULL = 0.9;
const MOST_PLACEHOLDERS = 3;

/**
 * The explanation is also part of the accessible label, so it doesn't depend on the tooltip being
 * open.
 */
function About() {
  const more = translate('context.introMore');
  return (
    <Tooltip label={more} side="bottom" align="end">
      <span
        role="img"
        className="context-about"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard focus opens the tooltip
        tabIndex={0}
        aria-label={`${translate('context.about')}: ${more}`}
      >
        <Icon name="info" size={14} />
      </span>
    </Tooltip>
  );
}

/**
 * The skeletons carry no text, so the hidden label is what a screen reader can announce while the
 * values load.
 */
const Placeholders = ({ rows }: { rows: number }) => (
  <div role="status" aria-busy>
    <span className="bw-sr">{translate('loading')}</span>
    {Array.from({ length: rows }, (_, i) => (
      <div key={i} className="context-placeholder">
        <Skeleton w={32} h={32} r={16} />
        <span>
          <Skeleton w="45%" h={10} />
          <Skeleton w="100%" h={4} />
        </span>
      </div>
    ))}
  </div>
);

interface RowProps {
  usage: ContextUsage;
  agent: Agent;
  /**
   * Comes from the shared list of running requests, so it is also true when a request for all
   * agents covers this one.
   */
  busy: boolean;
  onCompact: () => void;
  onForget: () => void;
}

function UsageRow({ usage, agent, busy, onCompact, onForget }: RowProps) {
  const language = currentLang();
  const fill = contextFill(usage);
  const line = contextUsageLine(usage, language);
  // A running summary takes the place of the meter, because the old fill is about to change.
  const sub = () => {
    if (busy) {
      return (
        <span className="context-busy">
          <Spinner size={12} label="" /> {translate('context.compacting')}
        </span>
      );
    }
    // Without a known window there is no fraction to draw, so the line stands alone as text. With
    // one, it becomes the meter's label: 50,000 of 200,000 tokens gives a fill of 0.25.
    return fill === null ? line : <Meter used={fill} limit={1} warn={WARN} full={FULL} label={line} />;
  };
  // The menu needs something to act on: a known token count, even 0, or an earlier run. An agent
  // that has neither gets a row without a menu.
  return (
    <ListRow
      variant="item"
      className="context-row"
      lead={<AgentAvatar agentId={agent.id} size={32} still />}
      title={
        <>
          <span>{agent.name}</span>
          <small>{contextPercentLabel(usage, language)}</small>
        </>
      }
      sub={sub()}
      tip={contextTip(usage, language)}
      end={
        (usage.context_tokens !== null || usage.last_run_at) && (
          <Menu
            align="end"
            trigger={
              <IconButton
                icon="more"
                size="sm"
                label={translate('context.rowMore', { name: agent.name })}
                tip={false}
              />
            }
          >
            <MenuItem icon="minimize" disabled={busy} onSelect={onCompact}>
              {translate('context.compact')}
            </MenuItem>
            <MenuSeparator />
            <MenuItem icon="refresh" tone="danger" onSelect={onForget}>
              {translate('context.startOverMenu')}
            </MenuItem>
          </Menu>
        )
      }
    />
  );
}

interface ContextSectionProps {
  channel: Channel;
  threadRootId: string | null;
}

/** Shows how full each agent's memory of this conversation is, with actions to compress or forget it. */
export function ContextSection({ channel, threadRootId }: ContextSectionProps) {
  const { state, reload } = useContextUsage(channel.id, threadRootId);
  const isBusy = useCompactions(channel.id, threadRootId);
  // Holds the id of the agent whose dialog is open, or null when none is. One dialog therefore
  // serves all rows.
  const [forgetting, setForgetting] = useState<string | null>(null);
  const { byId } = useKnownAgents();
  // Agents that the page doesn't know are removed here, and the `!` on the lookup in the rows
  // below relies on it.
  const rows = state.status === 'ready' ? state.agents.filter((usage) => byId.has(usage.agent_id)) : [];
  // While loading or after an error `rows` is empty too, but the section must stay to show
  // placeholders or the retry button. This return has to follow the hooks above, since React needs
  // the same hooks in every render.
  if (state.status === 'missing' || (state.status === 'ready' && !rows.length)) return null;

  // Estimates how many rows will come, so that the section changes little in height after loading.
  // The count is held between 1 and 3: no agents still give one placeholder, five agents give
  // three.
  const members = channel.members.filter(({ type }) => type === 'agent').length;
  return (
    <section className="context-section">
      <Heading intro={translate('context.introShort')} aside={<About />}>
        {translate(threadRootId ? 'context.titleThread' : 'context.title')}
      </Heading>
      {state.status === 'loading' && (
        <Placeholders rows={Math.min(MOST_PLACEHOLDERS, Math.max(1, members))} />
      )}
      {state.status === 'error' && (
        <SectionError
          error={state.error}
          title={translate('context.loadFailed')}
          onRetry={() => void reload()}
        />
      )}
      <Group>
        {rows.map((usage) => (
          <UsageRow
            key={usage.agent_id}
            usage={usage}
            agent={byId.get(usage.agent_id)!}
            busy={isBusy(usage.agent_id)}
            onCompact={() => void compactContext(channel.id, threadRootId, usage.agent_id)}
            onForget={() => setForgetting(usage.agent_id)}
          />
        ))}
      </Group>
      {forgetting && (
        <ContextResetDialog
          channel={channel}
          threadRootId={threadRootId}
          agentId={forgetting}
          onClose={() => setForgetting(null)}
        />
      )}
    </section>
  );
}
