import type { AgentModule } from '@/lib/records/modules';
import { isGuideAgent } from '@/store/agents';
import { getApi, getState } from '@/store/state';

/** The registry says less than an agent's own list. */
export type OfferedModule = Partial<AgentModule> & Pick<AgentModule, 'module_name' | 'display_name'>;

/** What another agent could use, a new one can. Without any, the registry says at least what there is. */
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
