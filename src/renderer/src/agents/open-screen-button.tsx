import { Icon } from 'bolm-ui/icon';
import { usesCloudScreen } from 'bolm-ui/runs/sentences';
import type { RunTrace } from 'bolm-ui/runs/trace';
import { Tooltip } from 'bolm-ui/tooltip';
import { translate } from '@/lib/texts/translate';
import { useKnownAgents } from '@/ui/known-agents';
import { openScreen, useScreenAvailable } from './open-screen';
import './screen/texts';

/** A button beside a run that shows the agent's cloud screen. Rendered only if the run uses one. */
export function OpenScreenButton({ run }: { run: RunTrace }) {
  const available = useScreenAvailable();
  const agent = useKnownAgents().byId.get(run.agentId);
  if (!available || !agent || !usesCloudScreen(run)) return null;
  return (
    <Tooltip label={translate('screen.openFor', { name: agent.name })}>
      <button type="button" className="think-screen" onClick={() => openScreen(agent.id)}>
        <Icon name="monitor" size={12} />
        {translate('screen.open')}
      </button>
    </Tooltip>
  );
}
