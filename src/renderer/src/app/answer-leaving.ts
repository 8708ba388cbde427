import type { BolmBridge } from '@shared/bolm-bridge';
import { leavePage } from '@/ui/leave-page';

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
