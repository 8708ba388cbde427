import { useSyncExternalStore } from 'react';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { useToast } from '@/ui/toast-provider';
import { type ConnectionChange, connectionsOf } from './agent-connections';
import { connectionState } from './connection-rules';
import '../texts';

/** Returns an agent's modules, both as stored and with the person's latest choices. */
export function useAgentConnections(agentId: string) {
  const connections = connectionsOf(getApi()!, agentId);
  const state = useSyncExternalStore(connections.subscribe, connections.snapshot);
  return { ...state, reload: () => void connections.load() };
}

/** Returns the names of the modules that an agent uses. The tone is `err` if one of them doesn't work. */
export function useModulesInUse(agentId: string): { value: string; tone?: 'err' } {
  const { data, draft } = useAgentConnections(agentId);
  if (!data) return { value: '' };
  const used = data.filter((module) => draft[module.module_name]?.enabled);
  const broken = used.some((module) => ['error', 'down'].includes(connectionState(module)));
  return {
    value: used.map((module) => module.display_name).join(', ') || translate('ac.none'),
    tone: broken ? 'err' : undefined,
  };
}

/** Changes a module and saves it immediately. With `back`, the person can undo the change. */
export type ApplyConnection = (
  module: string,
  change: ConnectionChange,
  message: string,
  back?: ConnectionChange,
) => void;

export function useAgentConnectionsApply(agentId: string) {
  const conns = useAgentConnections(agentId);
  const toast = useToast();
  const apply: ApplyConnection = (module, change, message, back) => {
    const undo = back && (() => apply(module, back, translate('ac.undone')));
    connectionsOf(getApi()!, agentId).apply(module, change, {
      saved: () => toast.show(message, undo),
      failed: (failure) => toast.showFailure('profile.saveFailed', failure),
    });
  };
  return { conns, apply };
}
