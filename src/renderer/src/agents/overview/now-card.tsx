/*
 * Shows at most one card about an agent's current situation, chosen by the run state: waiting for
 * the person, busy, or failed in its last run. Each case fills the same Card with its own title,
 * line and buttons. An agent that is switched off or has nothing to report gets no card.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import type { ReactNode } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useAgentDoing } from '@/runs/use-agent-activity-line';
import { openRunPanel } from '@/store/agents/runs';
import { formatRelative } from '@/ui/dates';
import { stopAgent } from '@/ui/stop-agent';
import { capitalised, lastRunFailureText, stateWord } from './agent-words';
import { useAgentChat } from './use-agent-chat';
import { useAgentRunState } from './use-agent-run-state';

/**
 * The title also serves as the section's accessible label. Without `children` the footer is left
 * out.
 */
interface CardProps {
  title: string;
  time?: string;
  tone?: 'waiting' | 'error';
  icon: IconName;
  line: string;
  children?: ReactNode;
}

const Card = ({ title, time, tone, icon, line, children }: CardProps) => (
  <section className="ap-now" data-tone={tone} aria-label={title}>
    <header>
      <h3>{title}</h3>
      {time && <time>{time}</time>}
    </header>
    <p>
      <Icon name={icon} size={16} />
      <span>{line}</span>
    </p>
    {children && <footer>{children}</footer>}
  </section>
);

/** Shows what the agent is doing or waiting for, or why its last run failed. */
export function AgentNowCard({ agent }: { agent: Agent }) {
  const { run, busy, stopped, st } = useAgentRunState(agent);
  const activity = useAgentDoing(agent);
  const chat = useAgentChat(agent);
  // Must stay below the hooks, since React needs the same hooks to run on each render. It also
  // comes before the error case, so an inactive agent shows no failed run.
  if (!agent.is_active) return null;
  // Checked before `busy`, so waiting wins if both apply, and the card then offers the way to the
  // chat instead of a stop button.
  if (st === 'waiting') {
    return (
      <Card
        tone="waiting"
        title={stateWord('waiting')}
        icon="clock"
        line={activity ? capitalised(activity) : translate('ac.waitingYou')}
      >
        <Button size="sm" onClick={chat.write}>
          {translate('ac.toChat')}
        </Button>
      </Card>
    );
  }
  if (busy) {
    // The run itself may be unknown although the agent is busy; then there is no button to open
    // it. Once `stopped` is set, a note replaces the stop button, so the person can't press it
    // again. Without an activity text, the line names the state.
    return (
      <Card
        title={translate('ac.now')}
        time={formatRelative(run?.startedAt)}
        icon="sparkle"
        line={activity ? capitalised(activity) : stateWord(st)}
      >
        {run && (
          <Button size="sm" onClick={() => openRunPanel(run.runId)}>
            {translate('ac.openRun')}
          </Button>
        )}
        {stopped ? (
          <span className="ap-now-note">{capitalised(translate('stop.stopped'))}</span>
        ) : (
          <Button size="sm" variant="ghost" icon="stop" onClick={() => void stopAgent(agent.id)}>
            {translate('stop.label')}
          </Button>
        )}
      </Card>
    );
  }
  // Only a failure is still worth a card at this point; all other states show nothing.
  if (st !== 'error') return null;
  return <Card tone="error" title={translate('ac.lastRun')} icon="alert" line={lastRunFailureText(agent)} />;
}
