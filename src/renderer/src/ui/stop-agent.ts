/*
 * Stops an agent and reports the outcome in a toast; the hook wraps this for event handlers.
 */
import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { requestAgentStop } from '@/store/agents/agents';
import { getState } from '@/store/state';
import { toastFailure } from './use-request';

export async function stopAgent(agentId: string): Promise<void> {
  // Read before the request, so both toasts can name the agent even if the list changes meanwhile.
  const name = getState().agents.find((agent) => agent.id === agentId)?.name ?? '…';
  try {
    await requestAgentStop(agentId);
    showToast({ title: translate('stop.done', { name }) });
  } catch (failure) {
    toastFailure({ text: translate('stop.failed', { name }) }, failure);
  }
}

export const useStopAgent = () => (agentId: string) => void stopAgent(agentId);
