import { getState } from '@/store/state';
import { guardUnsaved, withdrawQuestion } from './unsaved';
import { closeSettings } from './window-events';

/** Runs an action that opens a place behind the settings. Asks about unsaved edits and closes the settings first. */
export function leaveSettings(go: () => void): void {
  // Withdraws an earlier question that is still open. Otherwise, `guardUnsaved` would only close that question.
  withdrawQuestion();
  guardUnsaved(() => {
    if (getState().settingsOpen !== null) closeSettings();
    go();
  });
}
