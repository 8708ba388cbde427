// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { drawnTogether, getState, setState, useStore } from './state';

// One clock for all: what is drawn remembers when it last was.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });

let drawn: string[] = [];
function Phase() {
  const names = useStore((state) => state.moduleNames);
  drawn.push(Object.keys(names).join(''));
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
  render(<Phase />);
  drawn = [];
}

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a burst changes the state at once and is drawn once, with the next frame', async () => {
  open();
  for (const name of ['a', 'b', 'c']) await act(async () => drawnTogether(() => add(name)));
  expect([Object.keys(getState().moduleNames), drawn]).toEqual([['a', 'b', 'c'], []]);
  await nextFrame();
  expect(drawn).toEqual(['abc']);
});

test('a flood is drawn ten times a second, its first change with the next frame', async () => {
  open();
  await act(async () => drawnTogether(() => add('a')));
  await nextFrame();
  for (const name of ['b', 'c']) await act(async () => drawnTogether(() => add(name)));
  await nextFrame();
  expect(drawn).toEqual(['a']);
  await act(async () => vi.advanceTimersByTime(100));
  await nextFrame();
  expect(drawn).toEqual(['a', 'abc']);
});

test('what the person does is drawn at once, with all that waits', async () => {
  open();
  await act(async () => drawnTogether(() => add('a')));
  await act(async () => add('b'));
  expect(drawn).toEqual(['ab']);
  await nextFrame();
  expect(drawn).toEqual(['ab']);
});

test('a window that is hidden, or hidden while it waits, is drawn without a frame', async () => {
  open();
  await act(async () => drawnTogether(() => add('a')));
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await act(async () => document.dispatchEvent(new Event('visibilitychange')));
  await act(async () => drawnTogether(() => add('b')));
  expect(drawn).toEqual(['a', 'ab']);
});
