// @vitest-environment happy-dom
import type { CursorState } from '@shared/ipc/kinds/cursors';
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { CursorsPage } from './cursors-page';

// Checks that a new `seq` sets the mascot in motion again after it has come to rest. Without a
// `motion` attribute it moves, and `reduce` means that it rests.
test('the mascot beside a pointer moves for a moment after each step', () => {
  vi.useFakeTimers();
  // Replaced by the page's own listener when it subscribes, so that the test can send states by
  // hand.
  let tell = (_: CursorState) => {};
  const onState = (listener: typeof tell) => {
    tell = listener;
    return () => {};
  };
  const { container } = render(<CursorsPage bridge={{ ready() {}, onState }} />);
  const step = (seq: number) => {
    const cursor = { id: 'nora', name: 'Nora', x: 5, y: 5, guide: false, icon: null, avatarColor: null };
    act(() => tell({ cursors: [{ ...cursor, seq, action: 'move' }], size: { width: 900, height: 600 } }));
  };
  // The waits add up: the second value is read 11 seconds after the step.
  const motion = (ms: number) => {
    act(() => vi.advanceTimersByTime(ms));
    return container.querySelector('zavi-critter')?.getAttribute('motion');
  };
  step(1);
  expect([motion(1000), motion(10_000)]).toEqual([null, 'reduce']);
  step(2);
  expect([motion(1000), motion(10_000)]).toEqual([null, 'reduce']);
  vi.useRealTimers();
});
