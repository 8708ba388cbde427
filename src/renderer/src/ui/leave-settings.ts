import { getState } from '@/store/state';
import { guardUnsaved, withdrawQuestion } from './unsaved';
import { closeSettings } from './window-events';

/** For what leads to a place behind the settings: asks about unsaved edits, closes them and goes there. */
export function leaveSettings(go: () => void): void {
  // The newer wish counts: as a second one it would only withdraw the question about the first.
  withdrawQuestion();
  guardUnsaved(() => {
    if (getState().settingsOpen !== null) closeSettings();
    go();
  });
}
