import type { IslandApproval } from '@shared/ipc/kinds/island';
import { decideApproval, waitingApprovals } from '../approval/remote';
import { toolLabel } from '../executor/tool-labels';

/** Approvals whose decision is being sent, or couldn't be. */
const decisions = new Map<string, 'busy' | 'error'>();

/** Returns the oldest approval that the person can still decide, and how many more are waiting. */
export function currentApproval(): { approval?: IslandApproval; approvalsMore: number } {
  const [first, ...others] = waitingApprovals();
  if (!first) return { approvalsMore: 0 };
  const { id, agentId, agentName: name, tool, summary, expiresAt } = first;
  const decision = decisions.get(id);
  const approval = {
    id,
    agentId,
    name,
    action: toolLabel(tool),
    summary,
    expiresAt,
    busy: decision === 'busy',
    error: decision === 'error',
  };
  return { approval, approvalsMore: others.length };
}

/** Sends the person's decision on the approval that is shown. While it is being sent, further clicks do nothing. */
export async function decide(id: string, allow: boolean, changed: () => void): Promise<void> {
  const { approval } = currentApproval();
  if (approval?.id !== id || approval.busy) return;
  decisions.set(id, 'busy');
  changed();
  const decided = await decideApproval(id, allow);
  // If the approval was decided elsewhere in the meantime, it no longer waits, and nothing has failed.
  if (decided || !waitingApprovals().some((each) => each.id === id)) decisions.delete(id);
  else decisions.set(id, 'error');
  changed();
}
