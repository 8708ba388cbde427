import { getBridge } from '@/store/state';
import { ErrorBoundary } from '@/ui/error-boundary';
import { useBridgeState } from '@/ui/use-bridge-state';
import { LongApprovalDialog } from './long-approval-dialog';
import { usePauseFor } from './typing-on';

/** Shows over everything else what an agent wants to do, when that is too long for a card or the system's dialog. */
export function LongApprovalHost() {
  const bridge = getBridge()?.longApproval;
  const [state, setState] = useBridgeState(bridge);
  const approval = state?.approval;
  const ready = usePauseFor(approval?.id);
  if (!approval || !ready) return null;
  const answer = (allow: boolean) => {
    bridge?.answer(approval.id, allow);
    setState({ approval: null });
  };
  return (
    <ErrorBoundary key={approval.id} fallback={() => null}>
      <LongApprovalDialog approval={approval} onAnswer={answer} />
    </ErrorBoundary>
  );
}
