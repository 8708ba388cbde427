import type { IslandApproval } from '@shared/ipc/kinds/island';
import { decideApproval, waitingApprovals } from '../approval/remote';
import { toolLabel } from '../executor/tool-labels';

/** How the last decision on an approval goes: on its way, or lost. */
const decisions = new Map<string, 'busy' | 'error'>();

/** The oldest one that the person can still decide, and how many wait behind it. */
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

/** Only for what is shown; a second press while the first is on its way does nothing. */
export async function decide(id: string, allow: boolean, changed: () => void): Promise<void> {
  const { approval } = currentApproval();
  if (approval?.id !== id || approval.busy) return;
  decisions.set(id, 'busy');
  changed();
  const decided = await decideApproval(id, allow);
  // Decided elsewhere meanwhile it is gone, and nothing failed.
  if (decided || !waitingApprovals().some((each) => each.id === id)) decisions.delete(id);
  else decisions.set(id, 'error');
  changed();
}
