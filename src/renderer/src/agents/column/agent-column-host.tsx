import { useEffect } from 'react';
import { closeAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { ToastProvider } from '@/ui/toast-provider';
import { AgentColumn } from './agent-column';
import { NewAgentView } from './page-views';

/** The column beside the work: an agent, or the way to a new one. */
export function AgentColumnHost() {
  const request = useStore((state) => state.agentCol);
  const gone = useStore(
    ({ agentCol, agents }) => agentCol?.kind === 'agent' && !agents.some((agent) => agent.id === agentCol.id),
  );
  useEffect(() => {
    if (gone) closeAgentColumn();
  }, [gone]);
  if (!request || gone) return null;
  if (request.kind === 'agent') {
    return (
      <ToastProvider key={request.id}>
        <AgentColumn agentId={request.id} page={request.page} versionId={request.versionId} n={request.n} />
      </ToastProvider>
    );
  }
  return (
    <ToastProvider key={request.n}>
      <NewAgentView prefill={request.prefill} />
    </ToastProvider>
  );
}
