import type { ReactNode } from 'react';
import { openAgentColumn } from '@/store/panels';

/** An agent's name that leads to the agent, also within something that can be pressed itself. */
export const AgentLink = ({ agentId, children }: { agentId: string; children: ReactNode }) => (
  <button
    type="button"
    className="place-link"
    onClick={(event) => {
      event.stopPropagation();
      openAgentColumn(agentId);
    }}
  >
    {children}
  </button>
);
