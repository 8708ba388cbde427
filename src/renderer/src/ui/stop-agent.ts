import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { requestAgentStop } from '@/store/agents/agents';
import { getState } from '@/store/state';
import { errorText } from './errors';

export async function stopAgent(agentId: string): Promise<void> {
  const name = getState().agents.find((agent) => agent.id === agentId)?.name ?? '…';
  try {
    await requestAgentStop(agentId);
    showToast({ title: translate('stop.done', { name }) });
  } catch (failure) {
    showToast({
      title: translate('stop.failed', { name }),
      description: errorText(failure),
      tone: 'error',
    });
  }
}

export const useStopAgent = () => (agentId: string) => void stopAgent(agentId);
