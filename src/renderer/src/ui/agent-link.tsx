import type { ReactNode } from 'react';
import { openAgentColumn } from '@/store/panels';

/** An agent's name that opens the agent's details. Also works within a clickable element. */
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
