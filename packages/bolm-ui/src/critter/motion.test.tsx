// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { critterMotionFor, type MotionInputs, readMotionMode, setMotionMode } from './motion';
import { useCritterMotion } from './use-critter-motion';

/**
 * The baseline is a large mascot, since 48 is above the limit of 36, with nothing that holds it
 * back and nothing that lets it move. It therefore gets `reduce`, and each row below changes only
 * the inputs that matter to its case.
 */
const calm: MotionInputs = {
  mode: 'performance',
  size: 48,
  state: 'idle',
  still: false,
  hovered: false,
  windowVisible: true,
  windowFocused: true,
  covered: false,
  fresh: false,
  systemReduced: false,
};

// The rows follow the order of checks in `mayMove`, where an earlier check beats a later one. For
// example, the system's setting wins over both lively mode and hovering. Size 36 still counts as
// small, so a fresh idle mascot of that size stands still, while one of 48 moves.
test.each<[string, Partial<MotionInputs>, string]>([
  ['reduced by the system', { mode: 'lively', systemReduced: true, hovered: true }, 'reduce'],
  ['lively in a hidden window', { mode: 'lively', windowVisible: false }, 'reduce'],
  ['lively without focus', { mode: 'lively', windowFocused: false, covered: true }, 'full'],
  ['lively but still', { mode: 'lively', still: true }, 'reduce'],
  ['small and working', { size: 24, state: 'working' }, 'lite'],
  ['small, working and hovered', { size: 24, state: 'working', hovered: true }, 'full'],
  ['large and working', { state: 'working' }, 'full'],
  ['small and talking', { size: 24, state: 'talking' }, 'full'],
  ['calm and no longer fresh', {}, 'reduce'],
  ['large and fresh', { fresh: true }, 'full'],
  ['small and fresh', { size: 36, fresh: true }, 'reduce'],
  ['small, fresh and glad', { size: 36, fresh: true, state: 'success' }, 'full'],
  ['still and hovered, large', { still: true, hovered: true }, 'reduce'],
  ['still and hovered, small', { still: true, hovered: true, size: 20 }, 'full'],
  ['behind a dialog', { state: 'working', covered: true }, 'reduce'],
  ['in an unfocused window', { state: 'working', windowFocused: false }, 'reduce'],
])('chooses the motion of a mascot: %s', (_name, inputs, motion) => {
  // The row is spread last so that its values replace those of `calm`. An empty row tests the
  // baseline itself.
  expect(critterMotionFor({ ...calm, ...inputs })).toBe(motion);
});

// Fake timers must be in place before a hook renders, because its timeout has to run on the
// simulated clock.
beforeEach(() => {
  vi.useFakeTimers();
  // In performance mode, a window without focus stops all motion, so the tests must not depend on
  // what the test environment reports.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
});
afterEach(() => {
  vi.useRealTimers();
  // The mode is kept in page storage and would otherwise carry over into the next test.
  localStorage.clear();
  document.body.replaceChildren();
});

test('in performance mode, a calm mascot stops moving after eight seconds, until its state changes', () => {
  // Any stored value other than `performance` reads as `lively`.
  localStorage.setItem('bolm.motion', 'nonsense');
  expect(readMotionMode()).toBe('lively');
  const { result, rerender } = renderHook((state: string) => useCritterMotion({ size: 48, state }), {
    initialProps: 'idle',
  });
  // The switch starts the period of eight seconds, because no timer runs in lively mode. `act`
  // lets React apply the new mode and start the timer before the clock moves.
  act(() => setMotionMode('performance'));
  act(() => vi.advanceTimersByTime(7999));
  // Full motion is reported as `undefined`, one millisecond before the period ends.
  expect(result.current.critterMotion).toBeUndefined();
  act(() => vi.advanceTimersByTime(1));
  expect(result.current.critterMotion).toBe('reduce');
  // A new state starts a new period. At size 48 any state may use it, even `sleeping`, whereas a
  // small mascot would need an event such as `success`.
  rerender('sleeping');
  expect(result.current.reduce).toBe(false);
  act(() => vi.advanceTimersByTime(8000));
  expect(result.current.reduce).toBe(true);
});

test('a mascot behind an open dialog stands still until the dialog closes', async () => {
  // Both conditions of `isCovered` are prepared here: an open dialog, and an ancestor whose mark
  // can be switched. The dialog alone covers nothing while the mark is `false`.
  document.body.innerHTML =
    '<main data-aria-hidden="false"><i></i></main><div role="dialog" data-state="open"></div>';
  act(() => setMotionMode('performance'));
  const { result } = renderHook(() => useCritterMotion({ size: 48, state: 'working' }));
  // `renderHook` renders no element for the ref, so the test attaches one by hand. It lies inside
  // `main`, where the search for a marked ancestor will find the mark.
  act(() => result.current.ref(document.querySelector('i')));
  expect(result.current.reduce).toBe(false);
  const main = document.querySelector('main');
  // A mutation observer reports after the current code has finished, so the asynchronous `act`
  // waits for the report and the render that follows it.
  await act(async () => main?.setAttribute('data-aria-hidden', 'true'));
  expect(result.current.reduce).toBe(true);
  await act(async () => main?.setAttribute('data-aria-hidden', 'false'));
  expect(result.current.reduce).toBe(false);
});
