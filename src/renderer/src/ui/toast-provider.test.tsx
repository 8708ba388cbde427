// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { ToastHost, withdrawError } from 'bolm-ui/toast';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { type ToastContextValue, ToastProvider, useToast } from './toast-provider';
import { toastFailure } from './use-request';

/**
 * Set on every render of Page, so that the tests can call the context from outside React.
 */
let toast: ToastContextValue;
function Page() {
  toast = useToast();
  return null;
}

// The fake clock has to be in place before the provider renders, so that no timer runs on real
// time.
beforeEach(() => {
  vi.useFakeTimers();
  render(
    <ToastProvider>
      <Page />
    </ToastProvider>,
  );
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The async variant also lets promise callbacks run between the timers, which the undo test
 * depends on.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const texts = () => screen.queryAllByRole('status').map(({ textContent }) => textContent);
const text = () => texts()[0] ?? null;

// The second toast appears at 2000 ms. It is still there at 6900 and gone at 7100, so it got about
// five seconds of its own and wasn't removed by the timer of the first.
it('shows each toast for its full time', async () => {
  act(() => toast.show('one'));
  await pass(2000);
  act(() => toast.show('two', () => {}));
  await pass(4900);
  expect(text()).toContain('two');
  await pass(200);
  expect(text()).toBeNull();
});

// The second error replaces the first and moves to the end. The next success then takes the place
// of the old success, not of the error.
it('shows a success beside an error, but no error twice', async () => {
  for (const tone of ['err', 'ok', 'err'] as const) act(() => toast.show(tone, undefined, tone));
  expect(texts()).toEqual(['ok', 'err']);
  act(() => toast.show('next'));
  expect(texts()).toEqual(['err', 'next']);
  await pass(2700);
  expect(texts()).toEqual([]);
});

it.each([
  ['the agent’s column', (failure: ApiError) => toast.showFailure('ac.undoFailed', failure)],
  ['the window', (failure: ApiError) => toastFailure('ac.undoFailed', failure)],
])('keeps an error in %s until all requests that failed with its text have worked', (_, show) => {
  // Needed for toastFailure, which doesn't use the provider.
  render(<ToastHost />);
  const errors = () => screen.queryAllByText(/No room/).length;
  // Each failure carries the name of its request, by which withdrawError later finds it. The
  // shared message must stay until neither request is left.
  const fail = (request: string) => act(() => show(Object.assign(new ApiError(418, 'No room'), { request })));
  fail('first');
  fail('second');
  expect(errors()).toBe(1);
  act(() => withdrawError('second'));
  expect(errors()).toBe(1);
  act(() => withdrawError('first'));
  expect(errors()).toBe(0);
});

// The undo is clicked at 4000 ms and fails at 13000. At 12000 the toast still stands, and at 13500
// the failure has replaced it.
it('keeps the toast while the undo is running, and reports its failure', async () => {
  const undo = vi.fn(() => new Promise((_, fail) => setTimeout(() => fail(new Error('offline')), 9000)));
  act(() => toast.show('deleted', undo));
  await pass(4000);
  act(() => screen.getByRole('button').click());
  await pass(8000);
  expect(text()).toContain('deleted');
  await pass(1500);
  expect(text()).toContain('Rückgängig machen hat nicht geklappt');
  expect(undo).toHaveBeenCalledOnce();
});

// The click at 13000 ms is itself a check, because getByRole throws if the toast has gone.
it('keeps the toast while its button has the focus, and returns the focus afterwards', async () => {
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  act(() => toast.show('deleted', () => {}));
  await pass(4000);
  act(() => screen.getByRole('button').focus());
  await pass(9000);
  act(() => screen.getByRole('button').click());
  await pass(100);
  expect([text(), document.activeElement]).toEqual([null, field]);

  // The next toast loses the focus without a click and then disappears.
  act(() => toast.show('deleted too', () => {}));
  act(() => screen.getByRole('button').focus());
  act(() => field.focus());
  await pass(5100);
  expect(text()).toBeNull();
  // Added to the body by hand, so cleanup wouldn't remove it.
  field.remove();
});
