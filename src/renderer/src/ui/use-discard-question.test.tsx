// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { endRefusedSession } from '@/store/session/session-end';
import { setApi, setBridge } from '@/store/state';
import { guardPage, guardUnsaved } from './unsaved';
import { useDiscardQuestion } from './use-discard-question';

// Unmounting also removes a form's guard from the shared list in `unsaved`. A form left over would
// hold up the actions of the next test.
afterEach(cleanup);

/**
 * The form always counts as edited, and renders nothing but the question.
 */
const Form = ({ saving, stored }: { saving: boolean; stored?: boolean }) =>
  useDiscardQuestion(true, saving, stored).question;
const question = () => screen.queryByText('Änderungen verwerfen?');

test('leaving a form that is being saved waits for the save, and asks if it failed', async () => {
  const leave = vi.fn();
  const form = render(<Form saving />);
  guardUnsaved(leave);
  // The held action reaches the ref that the cleanup reads only when the form renders again.
  form.rerender(<Form saving />);
  expect([question(), leave.mock.calls.length]).toEqual([null, 0]);
  // Closing during `saving` stands for a successful save, so the cleanup runs the held action.
  form.unmount();
  expect(leave).toHaveBeenCalledOnce();

  const failing = render(<Form saving />);
  guardUnsaved(leave);
  // Here `saving` ends while the form is still open, as after a failed save, so the held action
  // now needs an answer.
  failing.rerender(<Form saving={false} />);
  expect(question()).not.toBeNull();
  expect(leave).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByRole('button', { name: 'Verwerfen' }));
  expect(leave).toHaveBeenCalledTimes(2);
});

test('quitting while a save hangs asks each time whether to wait', async () => {
  vi.useFakeTimers();
  const quit = vi.fn();
  const form = render(<Form saving />);
  // "Warten" drops the held action, so the second round has to call `guardPage` again.
  for (const answer of ['Warten', 'Trotzdem gehen']) {
    act(() => guardPage(quit));
    await act(() => vi.advanceTimersByTimeAsync(1000));
    screen.getByText('Wird noch gespeichert');
    expect(quit).not.toHaveBeenCalled();
    fireEvent.click(screen.getByRole('button', { name: answer }));
  }
  // Leaving has already cleared the held action, so the unmount doesn't run `quit` a second time.
  form.unmount();
  expect(quit).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test('closing the page asks only about edits that would get lost', () => {
  const leave = vi.fn();
  const form = render(<Form saving={false} stored />);
  // `guardPage` skips guards with `isStored`, so the action runs immediately although the form is
  // edited.
  guardPage(leave);
  expect([question(), leave.mock.calls.length]).toEqual([null, 1]);
  form.unmount();
  render(<Form saving={false} />);
  act(() => guardPage(leave));
  expect([question() === null, leave.mock.calls.length]).toEqual([false, 1]);
});

test('a session that has ended doesn’t wait for edits that are stored', () => {
  const logout = vi.fn();
  setBridge({ logout } as unknown as BolmBridge);
  setApi({} as ApiClient);
  // With `stored`, the form passes false to `useHoldForEdits`, so its edits don't delay the
  // logout.
  render(<Form saving={false} stored />);
  endRefusedSession();
  expect(logout).toHaveBeenCalledOnce();
});
