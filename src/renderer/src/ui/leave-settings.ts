import { getState } from '@/store/state';
import { guardUnsaved, withdrawQuestion } from './unsaved';
import { closeSettings } from './window-events';

/** Runs an action that opens a place behind the settings. Asks about unsaved edits and closes the settings first. */
export function leaveSettings(go: () => void): void {
  // If an earlier question is still open, a new request would only close it. So it is withdrawn first.
  withdrawQuestion();
  guardUnsaved(() => {
    if (getState().settingsOpen !== null) closeSettings();
    go();
  });
}
