import { useEffect } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { reloadAgents } from '@/store/agents/agents';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { useWindowFocus } from '@/ui/use-window-focus';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { ComputerAccess } from './computer-access';
import { DeviceAreasAccess } from './device-areas-access';
import { ScreenAccess } from './screen-access';
import './texts';

/** The page on which the person chooses what the agent may access on computers and devices. */
export function AgentAccessPage({ agent }: { agent: Agent }) {
  const { detail } = useCol();
  // Load the latest state, as the service doesn't report changes that were made on other devices. The device areas are
  // saved as one list, so an outdated list would undo those changes.
  useEffect(() => void reloadAgents(), []);
  useWindowFocus(() => void reloadAgents());
  const workshop = agent.environment_access ?? detail?.environment_access;
  const screenAllowed = !isExternalRuntime(agent.runtime ?? detail?.runtime) || workshop === true;
  const screen = agent.desktop_access ?? detail?.desktop_access;
  const areas = agent.device_access ?? detail?.device_access;
  return (
    <AgentPaneScroll>
      <p className="ap-lead">{translate('ac.os.lead', { name: agent.name })}</p>
      <ComputerAccess agent={agent} />
      {/* If the service doesn't support one of these features, it leaves out the agent's field for it. */}
      {screen !== undefined && <ScreenAccess agent={agent} on={screen} allowed={screenAllowed} />}
      {areas && <DeviceAreasAccess areas={areas} photos={screenAllowed} />}
    </AgentPaneScroll>
  );
}
