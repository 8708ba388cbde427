import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { toggleAgentActive } from '@/store/agents/agents';
import { useRequest } from '@/ui/use-request';

/** Says above the composer that the agent is deactivated and won't answer. */
export function InactiveAgentNote({ agent }: { agent: Agent }) {
  const { busy, run } = useRequest('agents.toggleFailed');
  return (
    <Notice
      icon="pause"
      tone="neutral"
      action={
        <Button
          size="sm"
          loading={busy !== null}
          onClick={() => void run('on', () => toggleAgentActive(agent.id, true))}
        >
          {translate('agents.activate')}
        </Button>
      }
    >
      {/* Not the role of the notice, which would announce it on Windows whenever the conversation opens. */}
      <span role="status">{translate('agents.dmOff', { name: agent.name })}</span>
    </Notice>
  );
}
