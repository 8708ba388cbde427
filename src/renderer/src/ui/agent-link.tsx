import type { CSSProperties, ReactNode } from 'react';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { agentColor } from './agent-color';
import { findAgent } from './people';

/** An agent's name that looks like a mention and opens the agent's details. Also works within a clickable element. */
export function AgentLink({ agentId, children }: { agentId: string; children: ReactNode }) {
  const agent = useStore(({ agents }) => findAgent(agents, agentId));
  return (
    <button
      type="button"
      className="rt-mention place-link"
      style={{ '--mention': agentColor(agent, agentId) } as CSSProperties}
      onClick={(event) => {
        event.stopPropagation();
        openAgentColumn(agentId);
      }}
    >
      {children}
    </button>
  );
}
