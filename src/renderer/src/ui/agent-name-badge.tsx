/*
 * Puts an agent's name next to a badge that shows and names the runtime it uses.
 */
import { cx } from 'bolm-ui/cx';
import { RuntimeBadge } from 'bolm-ui/runtime';
import type { Agent } from '@/lib/records/agents';
import { runtimeRunsLabel } from '@/lib/texts/translate';
import './avatars.css';

interface AgentNameBadgeProps {
  agent: Pick<Agent, 'name' | 'runtime'>;
  size?: number;
  className?: string;
}

/** An agent's name with the icon of its runtime. */
export function AgentNameBadge({ agent, size = 14, className }: AgentNameBadgeProps) {
  // `||` makes an empty runtime fall back as well. Badge and label share this value, so they can't
  // name different runtimes.
  const runtime = agent.runtime || 'zavi';
  return (
    <span className={cx('agent-name', className)}>
      <span className="agent-name-text">{agent.name}</span>
      <RuntimeBadge id={runtime} size={size} label={runtimeRunsLabel(runtime)} />
    </span>
  );
}
