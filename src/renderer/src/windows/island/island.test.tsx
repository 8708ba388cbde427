// @vitest-environment happy-dom
import type { IslandAction, IslandBridge, IslandRect, IslandState } from '@shared/ipc/kinds/island';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatKeys } from '../step-line';
import { IslandPage } from './island-page';
import { islandShapeRect } from './shape';
import { islandCountdown, islandElapsed } from './times';

/**
 * The id doubles as the name, so the tests can find an agent's row and buttons by it.
 */
const agent = (id: string, mood = 'working') => ({
  id,
  name: id,
  mood: mood as 'working',
  line: null,
  startedAt: 0,
  channelId: null,
  orgId: null,
  threadRootId: null,
});

/**
 * The base that the tests override in part. The stage width of 500 puts a default notch at x =
 * 157, and `now` is the reference for the approval's countdown.
 */
const rest: IslandState = {
  kind: 'rest',
  device: 'notch',
  stage: { width: 500, height: 310 },
  looks: {},
  settings: { mode: 'hold', keyShort: 'fn', keyLabel: 'fn', toggleLabel: '', target: null },
  approvalsMore: 0,
  agents: [],
  hoverOpens: true,
  reduce: true,
  platform: 'darwin',
  locale: 'de',
  now: 60_000,
  wing: null,
};

/**
 * Renders the page with a fake bridge, then sends the first state. The order matters: the page's
 * effects register their callbacks during the render, and `tell` would reach nobody before that.
 * The arrays record what the page sends back.
 */
function open(first: Partial<IslandState> = {}) {
  const heard: Record<string, (value: never) => void> = {};
  const hits: IslandRect[][] = [];
  const actions: IslandAction[] = [];
  // Keeps one callback per name, so a later registration replaces the earlier one.
  const on = (name: string) => (callback: (value: never) => void) => {
    heard[name] = callback;
    return () => {};
  };
  const bridge = {
    ready: () => {},
    onState: on('state'),
    onHover: on('hover'),
    onLevel: on('level'),
    onDodge: on('dodge'),
    onWing: on('wing'),
    onRecord: on('record'),
    onPlay: on('play'),
    hits: (areas: IslandRect[]) => hits.push(areas),
    action: (action: IslandAction) => actions.push(action),
  } as unknown as IslandBridge;
  render(<IslandPage bridge={bridge} />);
  // `act` lets React finish its updates and effects, so the next line already sees the result.
  const tell = (name: string, value: unknown) => act(() => heard[name]?.(value as never));
  tell('state', { ...rest, ...first });
  return { tell, hits, actions };
}

// The fake clock must be in place before the page renders, because the page starts timers on
// mount.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // Unmounts while the clock is still fake, so that the effects clear the timers they created.
  cleanup();
  vi.useRealTimers();
});

// The first empty list comes from the render before any state. Dodging empties the list and its
// end restores it. The `wing` message adds no fifth entry, because folding leaves the zones as
// they are.
test('click areas are reported once per change, and are empty while an agent uses the mouse there', () => {
  const { tell, hits } = open({ kind: 'agents', agents: [agent('Nora')] });
  // The notch is centred: 500 / 2 - 186 / 2 = 157. The content on its right starts at 157 + 186 =
  // 343.
  const notch = { x: 157, y: 0, w: 186, h: 32 };
  const closed = [notch, { x: 343, y: 0, w: 44, h: 32, zone: 'wing' }];
  tell('dodge', true);
  tell('dodge', false);
  tell('wing', true);
  act(() => void vi.advanceTimersByTime(1000));
  expect(hits).toEqual([[], closed, [], closed]);
});

// 100 ms over the island are too short and 150 ms are enough. 200 ms after leaving, the panel is
// still there, and coming back keeps it.
test('a resting pointer opens the panel, a passing one doesn’t', () => {
  const { tell } = open();
  // Looks for the panel's button in the page, so a panel that is still fading out counts as open.
  const isOpen = () => screen.queryByText('Bolm öffnen') !== null;
  const after = (over: boolean, ms: number) => {
    tell('hover', over);
    act(() => void vi.advanceTimersByTime(ms));
    return isOpen();
  };
  expect([after(true, 100), after(false, 300), after(true, 150), after(false, 200), after(true, 10)]).toEqual(
    [false, false, true, true, true],
  );
});

// Nora leaves and the other two swap places while the pointer rests on the island. The rows stay
// put so that a click hits the agent it was aimed at, but Nora can no longer be stopped. The new
// order shows after the pointer has left and returned.
test('agents keep their rows while the pointer is over the island', () => {
  const team = ['Nora', 'Ben', 'Ida'].map((id) => agent(id));
  const [, ben, ida] = team;
  const agents = { ...rest, kind: 'agents' };
  const { tell, actions } = open({ ...agents, agents: team } as IslandState);
  tell('hover', true);
  act(() => void vi.advanceTimersByTime(150));
  const names = () => [...document.querySelectorAll('.isl-row b')].map(({ textContent }) => textContent);
  tell('state', { ...agents, agents: [ida, ben] });
  expect(names()).toEqual(['Nora', 'Ben', 'Ida']);
  expect(screen.queryByLabelText('Nora anhalten')).toBeNull();
  fireEvent.click(screen.getByLabelText('Ben anhalten'));
  expect(actions).toEqual([{ type: 'stop', agentId: 'Ben' }]);
  tell('hover', false);
  act(() => void vi.advanceTimersByTime(300));
  tell('hover', true);
  act(() => void vi.advanceTimersByTime(150));
  expect(names()).toEqual(['Ida', 'Ben']);
});

// Hovering is off, so only the click can open the panel. If the button's click also reached the
// shape, it would close the panel again.
test('a click opens the panel or the note’s agent, and a click on a button only runs its action', () => {
  const { tell, actions } = open({ hoverOpens: false });
  fireEvent.click(screen.getByRole('status'));
  fireEvent.click(screen.getByText('Bolm öffnen'));
  expect(actions).toEqual([{ type: 'open-bolm' }]);
  tell('state', {
    ...rest,
    kind: 'note',
    note: { id: 'n', kind: 'done', agentId: 'a', name: 'Nora', text: '' },
  });
  fireEvent.click(screen.getByRole('status', { name: 'Nora ist fertig' }));
  expect(actions.at(-1)).toEqual({ type: 'note-open', id: 'n' });
  // The note in between has cleared the earlier click, so the panel stays closed. The wait is
  // longer than the 140 ms for which a closing panel remains.
  tell('state', rest);
  act(() => void vi.advanceTimersByTime(200));
  expect(screen.queryByText('Bolm öffnen')).toBeNull();
});

/**
 * Expires 61,001 ms after the base state's `now`. Rounded up to 62 seconds, that reads 1:02.
 */
const approval = {
  id: 'x',
  agentId: 'a',
  name: 'Nora',
  action: 'einen Shell-Befehl ausführen',
  summary: 'ls',
  expiresAt: 121_001,
  busy: false,
  error: false,
};

test('an approval shows its whole text, and ignores a click right after it appears', () => {
  const summary = ['Befehl: eins', 'zwei', 'drei', 'vier', 'fünf'].join('\n');
  const { tell, actions } = open({
    kind: 'approval',
    approval: { ...approval, summary },
    approvalsMore: 1,
  });
  screen.getByText('+1 weitere Freigabe');
  for (const line of summary.split('\n')) screen.getByText(line);
  screen.getByText('möchte einen Shell-Befehl ausführen, bevor es weitergeht');
  screen.getByText('läuft in 1:02 ab');
  // Clicks and returns how many actions have been sent so far, so 0 means that the click was
  // ignored.
  const allow = () => {
    fireEvent.click(screen.getByText('Erlauben'));
    return actions.length;
  };
  expect(allow()).toBe(0);
  // The approval was hidden for a moment and reappears under the pointer.
  tell('dodge', true);
  // Longer than the guard time, which shows that it starts again on reappearing and does not run
  // on while hidden.
  act(() => void vi.advanceTimersByTime(2500));
  tell('dodge', false);
  expect(allow()).toBe(0);
  act(() => void vi.advanceTimersByTime(800));
  expect(allow()).toBe(1);
});

test('an approval with long text can be allowed only after scrolling to its end', () => {
  // The test page has no layout, so the sizes are faked: 54 of 90 pixels are visible, and the end
  // is reached at a scroll position of 90 - 54 = 36.
  const sizes = { clientHeight: 54, scrollHeight: 90 };
  for (const [name, size] of Object.entries(sizes))
    vi.spyOn(HTMLElement.prototype, name as 'clientHeight', 'get').mockReturnValue(size);
  const { actions } = open({ kind: 'approval', approval: { ...approval, summary: 'ls\n\n\nrm -rf x' } });
  const wait = () => act(() => void vi.advanceTimersByTime(800));
  wait();
  fireEvent.click(screen.getByText('Weiterlesen'));
  const text = screen.getByText('ls').parentElement!;
  text.scrollTop = 36;
  fireEvent.scroll(text);
  // This click is ignored, since it could be the second one of a double click.
  fireEvent.click(screen.getByText('Erlauben'));
  expect(actions).toEqual([]);
  wait();
  fireEvent.click(screen.getByText('Erlauben'));
  expect(actions).toEqual([{ type: 'decide', id: 'x', allow: true }]);
  // The getters sit on the shared prototype and would otherwise affect later tests.
  vi.restoreAllMocks();
});

// The body of 149 gets 12 more, so h is 161. With a gap of 12, x is 500 - 12 - 460 = 28 and y is
// 310 - 12 - 161 = 137.
test('the open island in the corner keeps a distance from the screen’s edges', () => {
  const input = { device: 'corner', stage: { width: 500, height: 310 }, panel: { w: 460, h: 149 } } as const;
  expect(islandShapeRect({ ...input, open: true })).toEqual({ x: 28, y: 137, w: 460, h: 161, r: 22 });
});

// Elapsed time is rounded down and changes its unit at ten minutes and at two hours, so 7,199,000
// ms are still 119 minutes. A countdown is rounded up, and negative values read as zero in both.
test('times and shortcuts are formatted for the language and the platform', () => {
  const elapsed = [-5, 599_999, 600_000, 7_199_000, 7_200_000].map((ms) => islandElapsed(ms, 'de'));
  expect(elapsed).toEqual(['0:00', '9:59', '10 Min.', '119 Min.', '2 Std.']);
  expect([61_001, 0, -1].map(islandCountdown)).toEqual(['1:02', '0:00', '0:00']);
  expect([
    formatKeys(['cmd', 'shift', 'k'], 'darwin', 'de'),
    formatKeys(['cmd', 'space'], 'darwin', 'en'),
    formatKeys(['ctrl', 'alt', 'delete'], 'win32', 'en'),
    formatKeys(['cmd', 'k'], 'win32', 'de'),
  ]).toEqual(['⌘⇧K', '⌘ Space', 'Ctrl+Alt+Del', 'Strg+K']);
});
