import type { BolmBridge } from '@shared/bolm-bridge';
import { leavePage } from '@/ui/leave-page';

/**
 * Responds when the application process wants to close the page, for example to quit. If the person first has to decide
 * about unsaved edits, the answer is no, followed by yes once they agree to leave.
 */
export const answerCloseRequests = (bridge: BolmBridge): (() => void) =>
  bridge.onLeaving(() => {
    let may = false;
    leavePage(() => {
      may = true;
      bridge.tellMayLeave(true);
    });
    if (!may) bridge.tellMayLeave(false);
  });
