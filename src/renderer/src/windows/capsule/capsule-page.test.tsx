// @vitest-environment happy-dom
import type { CapsulePayload } from '@shared/capsule/payload';
import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CapsulePage } from './capsule-page';

// Unmounts the page, so that a role query in the next test can't find buttons left over from this
// one.
afterEach(cleanup);

/**
 * Renders the page with a fake bridge and returns `show`, which plays the part of the application
 * process. `agent` overrides fields of the one agent, `more` those of the payload.
 */
function start() {
  // Does nothing until the page subscribes in its effect and `onState` swaps in the real listener.
  let tell = (_: CapsulePayload) => {};
  // Subscribing has to return a function, because the page calls it when it unmounts.
  const none = () => () => {};
  const bridge = {
    setMode: vi.fn(),
    stop: vi.fn(),
    setMessage: vi.fn(),
    measureMessage() {},
    ready() {},
    onGoo: none,
    onHoverReset: none,
  };
  const onState = (listener: typeof tell) => {
    tell = listener;
    return () => {};
  };
  render(<CapsulePage bridge={{ ...bridge, onState } as unknown as OverlayBridge} />);
  const show = (mode: CapsulePayload['mode'], agent = {}, more = {}) =>
    act(() =>
      tell({
        mode,
        size: { width: 360, height: 64 },
        bleed: 0,
        locale: 'en',
        platform: 'darwin',
        agents: [
          { id: 'nora', name: 'Nora', step: { kind: 'click' }, steps: 1, startedAt: Date.now(), ...agent },
        ],
        ...more,
      } as unknown as CapsulePayload),
    );
  return { bridge, show };
}

test('an answer that is unfolded when it first appears can be folded', () => {
  const { bridge, show } = start();
  show('expanded', { voice: { phase: 'answer', text: 'Yes.' } }, { messageExpanded: true });
  fireEvent.click(screen.getByRole('button', { name: 'Less' }));
  expect(bridge.setMessage).toHaveBeenCalledExactlyOnceWith(false);
});

// The second click is 1 px from the first, below the 4 px limit, so it is swallowed. The third is
// 30 px from the first and gets through, although little time has passed.
test('a double click on the minimized capsule expands it and stops no agent', () => {
  const { bridge, show } = start();
  // `detail` is 1 because clicks with 0, as from the keyboard, are exempt from the double-click
  // check.
  const press = (name: RegExp, screenX: number, detail = 1) =>
    fireEvent.click(screen.getByRole('button', { name }), { screenX, detail });
  // `setMode` is a mock and changes nothing, so the test has to send each mode itself.
  show('minimized');
  press(/expand/i, 1900);
  show('expanded');
  press(/stop/i, 1901);
  expect([bridge.setMode.mock.calls, bridge.stop.mock.calls]).toEqual([[['expanded']], []]);
  press(/stop/i, 1930);
  expect(bridge.stop).toHaveBeenCalledExactlyOnceWith('nora');
});
