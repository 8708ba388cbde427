/*
 * Switches an agent on or off and supplies what a control needs to show meanwhile. The requested
 * value stands in for the agent's own until the call settles, then the agent passed in decides
 * again. Success ends in a toast, failure in an error text.
 */
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { isAgentWorking } from '@/lib/agent-work';
import { toApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useRunTraces } from '@/runs/run-trace-provider';
import { activeTraces } from '@/runs/traces';
import { toggleAgentActive } from '@/store/agents/agents';
import { useStore } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useDialogError } from '@/ui/use-dialog-error';

/** Provides an agent's on/off switch with its state and texts. */
export function useAgentToggle(agent: Agent) {
  const stored = useStore((state) => state.agents.find(({ id }) => id === agent.id));
  const ctxOrgId = useStore((state) => state.contextOrgId);
  const runs = useRunTraces();
  const atWork = activeTraces(runs).some((run) => run.agentId === agent.id);
  // Null means that no request is running. `false` is a real request, so `wanted ??
  // agent.is_active` and `wanted !== null` must not become truthiness checks, or switching off
  // would not count as busy.
  const [wanted, setWanted] = useState<boolean | null>(null);
  const [err, setErr] = useDialogError(agent.name);
  const [ask, setAsk] = useState(false);
  const active = wanted ?? agent.is_active;

  const toggle = async (next: boolean) => {
    setWanted(next);
    setErr('');
    try {
      await toggleAgentActive(agent.id, next);
      showToast({ title: translate(next ? 'agents.nowOn' : 'agents.nowOff', { name: agent.name }) });
    } catch (failure) {
      setErr(`${translate('agents.toggleFailed')}: ${errorText(failure)}`, toApiError(failure).request);
    } finally {
      // Runs after success and failure alike. After a failure the switch falls back to
      // `agent.is_active`.
      setWanted(null);
    }
  };
  return {
    ctxOrgId,
    active,
    busy: wanted !== null,
    err,
    ask,
    setAsk,
    working: active && isAgentWorking(stored, atWork),
    toggle: (next: boolean) => void toggle(next),
    title: translate(active ? 'agents.activeOn' : 'agents.activeOff'),
    hint: translate(active ? 'agents.activeHintOn' : 'agents.activeHintOff'),
  };
}
