// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { setBridge } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { startTour } from '@/ui/window-events';
import { useTour } from './use-tour';

/**
 * Starts as a no-op, so that afterEach can call it even if beforeEach fails before the assignment.
 */
let end = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  end = watchWriting();
});
afterEach(() => {
  end();
  vi.useRealTimers();
});

/**
 * The textarea is the sole tour target here, so a started tour has the plan ['composer'].
 */
function Page() {
  const { tour } = useTour();
  return (
    <>
      <textarea data-tour="composer" />
      {tour && <p>Tour</p>}
    </>
  );
}

test('the tour waits while the person is writing, unless they asked for it', async () => {
  openWorkspace();
  // Without a bridge the hook doesn't offer the tour by itself, which leaves startTour as the
  // trigger.
  setBridge(undefined);
  const { unmount } = render(<Page />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  // The test environment has no layout. A step counts as usable only with a client rect and a box
  // that reaches into the window.
  field.getClientRects = () => [new DOMRect(0, 0, 10, 10)] as unknown as DOMRectList;
  field.getBoundingClientRect = () => new DOMRect(0, 0, 10, 10);
  const write = (value: string) => {
    field.focus();
    fireEvent.input(field, { target: { value } });
  };
  const afterwards = async (ms: number) => {
    await act(() => vi.advanceTimersByTimeAsync(ms));
    return screen.queryByText('Tour') !== null;
  };
  write('Half a sentence');
  startTour();
  // Ten seconds exceed the 30 checks of 100 ms allowed for overlays, which shows that writing has
  // no such limit.
  expect(await afterwards(10_000)).toBe(false);
  // Sending the message empties the field.
  write('');
  // An emptied field doesn't end the writing state at once.
  expect(await afterwards(1000)).toBe(false);
  expect(await afterwards(3000)).toBe(true);

  // A fresh mount is needed, since start returns early while a tour is showing.
  unmount();
  render(<Page />);
  const again = screen.getByRole<HTMLTextAreaElement>('textbox');
  Object.assign(again, {
    getClientRects: field.getClientRects,
    getBoundingClientRect: field.getBoundingClientRect,
  });
  again.focus();
  fireEvent.input(again, { target: { value: 'Half a sentence' } });
  startTour();
  expect(await afterwards(300)).toBe(false);
  // The earlier request is still waiting. This one only sets the asked flag, which the wait reads
  // at its next check.
  startTour('asked');
  expect(await afterwards(300)).toBe(true);
});
