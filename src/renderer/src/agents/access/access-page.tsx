import { useEffect } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { reloadAgents } from '@/store/agents';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { useWindowFocus } from '@/ui/use-window-focus';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { ComputerAccess } from './computer-access';
import { DeviceAreasAccess } from './device-areas-access';
import { ScreenAccess } from './screen-access';
import './texts';

/** What the agent may reach outside the service. Every choice is saved at once. */
export function AgentAccessPage({ agent }: { agent: Agent }) {
  const { detail } = useCol();
  // What was allowed or taken back on another device isn't told live, and areas are saved as a whole.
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
      {/* Services that know none of it leave the fields out. */}
      {screen !== undefined && <ScreenAccess agent={agent} on={screen} allowed={screenAllowed} />}
      {areas && <DeviceAreasAccess areas={areas} photos={screenAllowed} />}
    </AgentPaneScroll>
  );
}
