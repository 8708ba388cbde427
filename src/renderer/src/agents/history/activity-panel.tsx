/*
 * Shows the history page in a panel frame of its own, outside the agent's column. It therefore
 * imports the column's texts and styles itself, and follows the store, so the page gets the
 * current agent record and not a copy.
 */
import { PanelFrame } from 'bolm-ui/panel-frame';
import { translate } from '@/lib/texts/translate';
import { closePanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentHistoryPage } from './history-page';
import '../column/texts';
import '../column/column.css';

/** An agent's history as a side panel. Disappears together with its agent. */
export function ActivityPanel({ agentId }: { agentId: string }) {
  const agent = useStore((state) => state.agents.find(({ id }) => id === agentId));
  if (!agent) return null;
  return (
    <div className="agent-col">
      <PanelFrame
        title={translate('ac.page.activity')}
        sub={agent.name}
        closeShortcut="esc"
        onClose={closePanel}
      >
        <AgentHistoryPage agent={agent} />
      </PanelFrame>
    </div>
  );
}
