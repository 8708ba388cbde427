import { columnHasEdits, leaveColumnForm } from '@/store/column-form';
import { getState } from '@/store/state';
import { guardPage, withdrawQuestion } from './unsaved';
import { closeSettings } from './window-events';

/** For what ends the page or starts it anew: asks first about what is half written, wherever it stands. */
export function leavePage(go: () => void): void {
  // The newer wish counts: as a second one it would only withdraw the question about the first.
  withdrawQuestion();
  guardPage(() => {
    // Behind the settings nobody would see what the question is about.
    if (columnHasEdits() && getState().settingsOpen !== null) closeSettings();
    leaveColumnForm(go);
  });
}
