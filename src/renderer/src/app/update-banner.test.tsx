// @vitest-environment happy-dom
import type { BolmBridge, UpdateState } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { openColumnForm } from '@/store/place/column-form';
import { setBridge } from '@/store/state';
import { UpdateBanner } from './update-banner';

/**
 * The listener that the banner's updater registers. Each `open` replaces it, and `report` calls it
 * to send a state.
 */
let tell: (state: UpdateState) => void;
const install = vi.fn();

function open(): void {
  setBridge({
    update: {
      // This never resolves, so no initial state can arrive later and replace one that a test has
      // reported.
      get: () => new Promise(() => {}),
      onState: (listener: typeof tell) => {
        tell = listener;
        return () => {};
      },
      install,
      check: vi.fn(),
    },
  } as unknown as BolmBridge);
  render(<UpdateBanner />);
}

const report = (state: Partial<UpdateState>) => act(() => tell(state as UpdateState));
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * The card is the only view of the banner with a heading, so null means that the card isn't shown,
 * even if a progress or error row is.
 */
const card = () => screen.queryByRole('heading')?.textContent ?? null;

// The storage is cleared before `open`, because the banner reads the postponed version during its
// first render.
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  install.mockClear();
  open();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('a download shows its progress, and the card appears shortly after the end', async () => {
  // 0.4 percent is rounded down to 0. The 300,000 bytes would round to 0 MB, but the size is never
  // shown as less than 1.
  report({ status: 'downloading', percent: 0.4, transferred: 300_000, total: 80_000_000 });
  expect(screen.getByRole('status').getAttribute('aria-label')).toBe('Update wird geladen 0 %, 1 von 80 MB');
  report({ status: 'ready', version: '2.0.11' });
  expect(card()).toBeNull();
  // The finished row stays for 520 ms before the card takes its place.
  await pass(520);
  expect(card()).toBe('Version 2.0.11 ist bereit');
});

test('"later" hides the card for that version only, even after a restart', () => {
  report({ status: 'ready', version: '2.0.11' });
  fireEvent.click(screen.getByText('Später'));
  // The banner is removed and rendered anew, so it can know the postponed version only from the
  // storage.
  cleanup();
  open();
  report({ status: 'ready', version: '2.0.11' });
  expect(card()).toBeNull();
  report({ status: 'ready', version: '2.0.12' });
  expect(card()).not.toBeNull();
});

test('after "later", the person goes on writing in the same field', () => {
  const end = watchWriting();
  const field = document.body.appendChild(document.createElement('textarea'));
  // The field gets an input event but never the focus. If it has the focus at the end, the click
  // on "later" has put it there.
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  report({ status: 'ready', version: '2.0.11' });
  fireEvent.click(screen.getByText('Später'));
  expect(document.activeElement).toBe(field);
  field.remove();
  end();
});

test('if the restart doesn’t happen, the card says so and offers it again', async () => {
  report({ status: 'ready', version: '2.0.11' });
  fireEvent.click(screen.getByText('Neu starten'));
  // The installation is called 450 ms after the click. This `install` does nothing, so the restart
  // runs into its limit of 30 seconds.
  await pass(450);
  expect(install).toHaveBeenCalledOnce();
  expect(screen.getByRole('alertdialog')).toBeTruthy();
  await pass(30_000);
  expect(screen.queryByRole('alertdialog')).toBeNull();
  expect(screen.getByText(/Der Neustart hat nicht geklappt/)).toBeTruthy();
});

test('a restart waits until the person has decided about unsaved edits in the agent column', async () => {
  const ask = vi.fn<(go: () => void) => void>();
  const end = openColumnForm({ hasEdits: () => true, ask });
  report({ status: 'ready', version: '2.0.11' });
  fireEvent.click(screen.getByText('Neu starten'));
  // The usual delay passes without a call, which shows that the timer hasn't started yet. It
  // starts when the first callback of `ask` runs, so the same time has to pass again below.
  await pass(450);
  expect(install).not.toHaveBeenCalled();
  act(ask.mock.lastCall![0]);
  await pass(450);
  expect(install).toHaveBeenCalledOnce();
  end();
});

test('an error is shown only if a download has begun', () => {
  // No download has been seen yet, so this error stays hidden. The same status after a download is
  // shown.
  report({ status: 'error' });
  expect(screen.queryByRole('status')).toBeNull();
  report({ status: 'downloading', percent: 1 });
  report({ status: 'error' });
  expect(screen.getByText('Update nicht geladen')).toBeTruthy();
});
