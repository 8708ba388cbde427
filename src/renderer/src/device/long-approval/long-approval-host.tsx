import type { LongApproval } from '@shared/bolm-bridge';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { ErrorBoundary } from '@/ui/error-boundary';
import { useBridgeState } from '@/ui/use-bridge-state';
import { useHasStoppedTyping } from '@/ui/use-has-stopped-typing';
import { LongApprovalDialog } from './long-approval-dialog';

/** Shows a toast when the question disappears because its time is up, in case the person was still reading. */
function useWordWhenExpired(approval: LongApproval | null | undefined): void {
  const last = useRef(approval);
  useEffect(() => {
    const gone = approval ? null : last.current;
    last.current = approval;
    if (gone && Date.now() >= gone.expiresAt)
      showToast({ title: translate('longApproval.expired'), description: gone.title, tone: 'info' });
  }, [approval]);
}

/** Shows requests for approval that are too long for a card or the system's dialog, above everything else. */
export function LongApprovalHost() {
  const bridge = getBridge()?.longApproval;
  const [state, setState] = useBridgeState(bridge);
  const approval = state?.approval;
  const ready = useHasStoppedTyping(approval?.id);
  useWordWhenExpired(approval);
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
