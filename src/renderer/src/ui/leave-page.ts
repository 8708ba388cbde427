import { columnHasEdits, leaveColumnForm } from '@/store/place/column-form';
import { getState } from '@/store/state';
import { guardPage, withdrawQuestion } from './unsaved';
import { closeSettings } from './window-events';

/** Runs an action that closes or reloads the page. Asks about all unsaved edits first. */
export function leavePage(go: () => void): void {
  // Withdraws an earlier question that is still open. Otherwise, `guardPage` would only close that question.
  withdrawQuestion();
  guardPage(() => {
    // The settings would cover the form that the question is about.
    if (columnHasEdits() && getState().settingsOpen !== null) closeSettings();
    leaveColumnForm(go);
  });
}
