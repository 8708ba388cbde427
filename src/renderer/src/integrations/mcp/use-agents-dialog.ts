/*
 * Holds the state of a dialog that picks which agents use a server and which of its tools are
 * blocked. Loading fills the selection from the answer, and the returned actions then change only
 * local copies. Saving loads the record again and builds the payload from three things: the fresh
 * record, the one loaded before and the local choice.
 */
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { McpServerUse } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { mcpAgentsCount } from '@/rules/mcp-servers';
import { keepMcpServer, upsertMcpServer } from '@/store/agents/mcp-servers';
import { getApi } from '@/store/state';
import type { McpAssign } from '@/store/types';
import { errorText } from '@/ui/errors';
import { useAttempt } from '@/ui/use-attempt';
import { useLoad } from '@/ui/use-load';
import { notifyModulesChanged } from '@/ui/window-events';
import { agentSelectionChanged, initialAgentSelection, mcpAgentsPayload } from './agents-choice';

const toggled = (set: ReadonlySet<string>, entry: string): ReadonlySet<string> => {
  // A copy, because React skips the update when it gets the same set object. `delete` returns
  // false for an absent entry, which is then added.
  const next = new Set(set);
  if (!next.delete(entry)) next.add(entry);
  return next;
};

export function useAgentsDialog({ serverId, mode }: McpAssign, onClose: () => void) {
  const [use, setUse] = useState<McpServerUse | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const [blocked, setBlocked] = useState<ReadonlySet<string>>(new Set());
  // Stays true once a tool has been toggled, even if a second toggle restores the earlier set.
  const [toolsChanged, setToolsChanged] = useState(false);
  const { busy, error, attempt } = useAttempt(
    (failure) => `${translate('mcpAgents.saveFailed')}: ${errorText(failure)}`,
  );

  const { load } = useLoad(serverId, async (isLatest) => {
    setLoadError(null);
    try {
      const answer = await getApi()!.getMcpServerAgents(serverId);
      // An outdated answer must not replace the selection, and the same goes for its error below.
      if (!isLatest()) return;
      setUse(answer);
      setChosen(initialAgentSelection(answer.agents, mode));
      setBlocked(new Set(answer.blocked_tools));
      upsertMcpServer(answer.server);
    } catch (failure) {
      if (isLatest()) setLoadError(toApiError(failure));
    }
  });

  const agents = use?.agents ?? [];
  const changed = agentSelectionChanged(agents, chosen, toolsChanged);

  const save = () => {
    // Without a change there is nothing to send, so this only closes. The button can get here in
    // the mode `afterConnect`, where it doesn't depend on a change.
    if (!changed || !use) return onClose();
    attempt(async () => {
      const now = await getApi()!.getMcpServerAgents(serverId);
      // `use` is what the person started from and `now` is what holds at present, so changes made
      // elsewhere in between survive. `null` keeps the blocked tools out of the payload.
      const payload = mcpAgentsPayload(now, use, chosen, toolsChanged ? blocked : null);
      const server = await keepMcpServer(getApi()!.setMcpServerAgents(serverId, payload));
      notifyModulesChanged();
      const n = mcpAgentsCount(server);
      const key = n === 0 ? 'mcpAgents.saved0' : 'mcpAgents.savedN';
      showToast({ title: translate(key, { n, name: server.name }) });
      // A rejected request skips the toast and this call, so the dialog keeps the choice.
      onClose();
    });
  };

  return {
    use,
    loadError,
    reload: () => void load(),
    agents,
    chosen,
    blocked,
    toolsChanged,
    canSave: agents.length > 0 && (mode === 'afterConnect' || changed),
    busy,
    error,
    save,
    choose: (id: string) => setChosen((now) => toggled(now, id)),
    chooseAll: (all: boolean) => setChosen(new Set(all ? agents.map(({ id }) => id) : [])),
    block: (tool: string) => {
      setToolsChanged(true);
      setBlocked((now) => toggled(now, tool));
    },
  };
}

export type AgentsDialog = ReturnType<typeof useAgentsDialog>;
