import type { BolmBridge } from '@shared/bolm-bridge';
import { leaveColumnForm } from '@/store/column-form';
import { guardPage, withdrawQuestion } from '@/ui/unsaved';

/** For what ends the page or starts it anew: asks first about what is half written, wherever it stands. */
export function leavePage(go: () => void): void {
  // The newer wish counts: as a second one it would only withdraw the question about the first.
  withdrawQuestion();
  guardPage(() => leaveColumnForm(go));
}

/** The person quits, say: the application waits for an answer, and for another once they have decided. */
export const answerLeaving = (bridge: BolmBridge): (() => void) =>
  bridge.onLeaving(() => {
    let may = false;
    leavePage(() => {
      may = true;
      bridge.tellMayLeave(true);
    });
    if (!may) bridge.tellMayLeave(false);
  });
