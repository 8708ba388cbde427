import { useStore } from '@/store/state';
import { ToastProvider } from '@/ui/toast-provider';
import { AgentColumn } from './agent-column';
import { NewAgentView } from './page-views';

/** The column beside the main area. It shows an agent, or the wizard that creates one. */
export function AgentColumnHost() {
  const request = useStore((state) => state.agentCol);
  if (!request) return null;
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
