// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { batchRenders, getState, setState, useStore } from './state';

// All tests share one fake clock, because the store remembers the time of the last held re-render.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });

let rendered: string[] = [];
function ModuleNames() {
  const names = useStore((state) => state.moduleNames);
  rendered.push(Object.keys(names).join(''));
  return null;
}
const add = (name: string) =>
  setState(({ moduleNames }) => ({ moduleNames: { ...moduleNames, [name]: name } }));

let frames: FrameRequestCallback[] = [];
const nextFrame = () => act(async () => frames.splice(0)[0]?.(0));

function open() {
  vi.advanceTimersByTime(1000);
  frames = [];
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => frames.push(frame));
  vi.stubGlobal('cancelAnimationFrame', () => frames.splice(0));
  setState({ moduleNames: {} });
  render(<ModuleNames />);
  rendered = [];
}

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a burst of writes changes the state immediately but re-renders once, with the next frame', async () => {
  open();
  for (const name of ['a', 'b', 'c']) await act(async () => batchRenders(() => add(name)));
  expect([Object.keys(getState().moduleNames), rendered]).toEqual([['a', 'b', 'c'], []]);
  await nextFrame();
  expect(rendered).toEqual(['abc']);
});

test('a flood of writes re-renders with the next frame, then at most ten times a second', async () => {
  open();
  await act(async () => batchRenders(() => add('a')));
  await nextFrame();
  for (const name of ['b', 'c']) await act(async () => batchRenders(() => add(name)));
  await nextFrame();
  expect(rendered).toEqual(['a']);
  await act(async () => vi.advanceTimersByTime(100));
  await nextFrame();
  expect(rendered).toEqual(['a', 'abc']);
});

test('a normal write re-renders immediately, including the changes that waited for a frame', async () => {
  open();
  await act(async () => batchRenders(() => add('a')));
  await act(async () => add('b'));
  expect(rendered).toEqual(['ab']);
  await nextFrame();
  expect(rendered).toEqual(['ab']);
});

test('a hidden window re-renders every 50 ms without a frame, and when it is hidden or shown', async () => {
  open();
  await act(async () => batchRenders(() => add('a')));
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await act(async () => document.dispatchEvent(new Event('visibilitychange')));
  for (const name of ['b', 'c']) await act(async () => batchRenders(() => add(name)));
  expect(rendered).toEqual(['a']);
  await act(async () => vi.advanceTimersByTime(50));
  expect(rendered).toEqual(['a', 'abc']);
  await act(async () => batchRenders(() => add('d')));
  await act(async () => document.dispatchEvent(new Event('visibilitychange')));
  expect(rendered).toEqual(['a', 'abc', 'abcd']);
});
