/*
 * Renders the switch for an agent's active state and saves the new state when it is flipped.
 * Switching off an agent that is working goes through a dialog first; all other changes are saved
 * directly. Two local flags track the running request and the open question, while the position of
 * the switch comes from the agent itself.
 */
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useAgentToggle } from '@/runs/use-agent-toggle';
import { toggleAgentActive } from '@/store/agents/agents';
import { DeactivateAgentDialog } from '@/ui/deactivate-agent-dialog';
import { PaneGroup, SwitchRow } from '@/ui/pane-rows';
import { useToast } from '@/ui/toast-provider';

/** Switches the agent on and off. Asks first before it switches off an agent that is working. */
export function AgentActiveToggle({ agent }: { agent: Agent }) {
  const { id, name, is_active: active } = agent;
  const { working, hint } = useAgentToggle(agent);
  const [switching, setSwitching] = useState(false);
  const [asking, setAsking] = useState(false);
  const toast = useToast();

  // Blocks the switch while the request runs. The success toast comes only after the await, and
  // its action requests the opposite state.
  const toggle = async (next: boolean) => {
    setSwitching(true);
    try {
      await toggleAgentActive(id, next);
      toast.show(translate(next ? 'agents.nowOn' : 'agents.nowOff', { name }), () =>
        toggleAgentActive(id, !next),
      );
    } catch (failure) {
      toast.showFailure('agents.toggleFailed', failure);
    } finally {
      // Runs after a failure too; otherwise the switch would stay disabled after a failed request.
      setSwitching(false);
    }
  };
  return (
    <PaneGroup>
      <SwitchRow
        title={translate('ac.active')}
        label={translate('ac.active')}
        tip={hint}
        sub={translate(active ? 'ac.activeOn' : 'ac.activeOff')}
        on={active}
        disabled={switching}
        onChange={(next) => (!next && working ? setAsking(true) : void toggle(next))}
      />
      {asking && (
        <DeactivateAgentDialog
          name={name}
          onClose={() => setAsking(false)}
          onConfirm={() => void toggle(false)}
        />
      )}
    </PaneGroup>
  );
}
