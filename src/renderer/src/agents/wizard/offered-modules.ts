import type { AgentModule } from '@/lib/records/modules';
import { isGuideAgent } from '@/store/agents/agents';
import { getApi, getState } from '@/store/state';

/** A module that the wizard offers. Only some fields are known if it comes from the service's list of all modules. */
export type OfferedModule = Partial<AgentModule> & Pick<AgentModule, 'module_name' | 'display_name'>;

/** Returns the modules of an existing agent, since a new one can use the same. If that fails, returns all modules. */
export async function loadWizardModules(): Promise<OfferedModule[]> {
  const api = getApi()!;
  const { agents } = getState();
  const other = agents.find((agent) => !isGuideAgent(agent)) ?? agents[0];
  const answer =
    other && (await api.getConnections(other.id, { includeInactive: true }).catch(() => undefined));
  if (Array.isArray(answer?.modules)) return answer.modules.filter((module) => !module.retired);
  return (await api.listModules()).map(({ id, name, icon }) => ({
    module_name: id,
    display_name: name || id,
    icon: icon ?? null,
    connected: true,
    status_unknown: true,
  }));
}
