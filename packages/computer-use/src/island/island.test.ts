/*
 * Checks the island's rules: what is shown first, where the window and the closed island go, how
 * long notes last, and how long an agent's actions keep the island aside. The first three are
 * tables of inputs and expected results. The notes and dodging run on fake timers, so long waits
 * pass at once. The dodging test drives the window module's shared state, so it must register,
 * open and report ready before it draws.
 */
import type { IslandAgent } from '@shared/bolm-bridge';
import type {
  IslandApproval,
  IslandControl,
  IslandPageNote,
  IslandState,
  IslandTalk,
} from '@shared/ipc/kinds/island';
import type { BrowserWindow } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { provideDependencies } from '../testing/dependencies';
import { HostWindow } from '../testing/host-window';
import { Notes, type PlacedNote } from './notes';
import { islandPlace } from './place';
import { islandKind, type Wishes } from './state';
import { dodgeIsland, drawIsland, openIslandWindow, registerIslandWindow } from './window';
import { islandWing } from './wing';

/**
 * Empty objects are enough, because `islandKind` only tests whether they exist. The one field it
 * reads, `talk.waits`, is undefined here, so the talk ranks above `control`.
 */
const all: Wishes = {
  choice: 'notch',
  home: true,
  approval: {} as IslandApproval,
  talk: {} as IslandTalk,
  control: {} as IslandControl,
  note: {} as IslandPageNote,
  agents: [{} as IslandAgent],
  capsuleHere: false,
};

/** Returns what the island shows first, what it shows once that is over, and so on. */
function order(change: Partial<Wishes>): string[] {
  const wishes = { ...all, ...change };
  const kinds: string[] = [];
  for (const next of ['approval', 'talk', 'control', 'note', 'agents', 'rest'] as const) {
    const kind = islandKind(wishes);
    // A kind that outlasts a removal is listed once. Beside the capsule, `note` already shows
    // while `control` is still set, so removing `control` adds nothing.
    if (kinds.at(-1) !== kind) kinds.push(kind);
    if (next === 'agents') wishes.agents = [];
    else if (next !== 'rest') wishes[next] = undefined;
  }
  return kinds;
}

test.each<[string, Partial<Wishes>, string[]]>([
  [
    'whatever waits for the person comes first',
    {},
    ['approval', 'talk', 'control', 'note', 'agents', 'rest'],
  ],
  ['beside the capsule nothing shows twice', { capsuleHere: true }, ['approval', 'talk', 'note', 'none']],
  ['switched off it shows only what can’t wait', { choice: 'off' }, ['approval', 'talk', 'control', 'none']],
  ['signed out it only answers whoever wants to speak', { home: false }, ['talk', 'none']],
])('the island shows things by urgency: %s', (_what, change, kinds) => {
  expect(order(change)).toEqual(kinds);
});

const display = {
  bounds: { x: 0, y: 0, width: 1512, height: 982 },
  workArea: { x: 0, y: 38, width: 1512, height: 900 },
};
const notch = { left: 664, right: 848, height: 32 };
const capsule = { x: 576, y: 0, width: 360, height: 96 };

// The stage is 500 by 310. The notch's middle is (664 + 848) / 2 = 756, so x is 756 - 250 = 506.
// The corner is at 1512 - 500 = 1012 and 38 + 900 - 310 = 628.
test.each([
  ['around the notch', { choice: 'notch', notch, capsule: null }, 'notch', { x: 506, y: 0 }],
  ['below the capsule that stands there', { choice: 'notch', notch, capsule }, 'flat', { x: 506, y: 96 }],
  ['below the menu bar', { choice: 'top', notch, capsule: null }, 'flat', { x: 506, y: 38 }],
  ['above the taskbar', { choice: 'corner', notch: null, capsule }, 'corner', { x: 1012, y: 628 }],
] as const)('the island is placed %s', (_where, { choice, ...input }, device, at) => {
  const place = islandPlace({ choice, ...input, display, mac: true });
  expect(place).toMatchObject({ device, bounds: at });
});

test.each([
  ['beside the notch as ever', { left: 0, right: 46 }, 0, 'right', 1],
  ['with fewer mascots before it changes sides', { left: 300, right: 80 }, 5, 'right', 1],
  ['where no icons are', { left: 102, right: 70 }, 4, 'left', 2],
  ['below the notch when the menu bar is full', { left: 40, right: 0 }, 2, 'drop', 1],
] as const)('the closed island is placed %s', (_where, room, agents, side, cats) => {
  expect(islandWing(room, agents)).toMatchObject({ side, cats });
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('notes are shown one after another, each for its full time and while the pointer is over it', () => {
  let read = false;
  // Reports visibility after each change, as drawing does. Without this, the next note would never
  // get its timer.
  const notes = new Notes(
    () => notes.seen(notes.current !== undefined),
    () => read,
  );
  const note = (id: string) => ({ id }) as PlacedNote;
  expect(['a', 'b', 'c', 'd'].map((id) => notes.add(note(id)))).toEqual([true, true, true, false]);
  const shows = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return notes.current?.id;
  };
  notes.seen(true);
  // The first note ends at 4000 ms, between the looks at 3900 and 4100.
  expect([shows(3900), shows(200)]).toEqual(['a', 'b']);
  // Something more urgent is shown instead of the note.
  notes.seen(false);
  expect(shows(60_000)).toBe('b');
  notes.seen(true);
  read = true;
  // The timer ends after 4000 ms, but the note is being read, so it is checked again each second.
  // It leaves at the first check after `read` is false, at 7000 ms.
  expect(shows(6000)).toBe('b');
  read = false;
  expect(shows(1000)).toBe('c');
  notes.take('c');
  expect(shows(0)).toBeUndefined();
});

test('Stop can be clicked again and again while an agent acts near the island every 2 s', async () => {
  const heard: Record<string, (argument?: unknown) => void> = {};
  const host = {
    openWindow: () => new HostWindow() as unknown as BrowserWindow,
    listen: (channel: string, listener: () => void) => (heard[channel] = listener),
    sendTo: vi.fn(),
  };
  provideDependencies({ host: host as never });
  registerIslandWindow(() => {});
  const place = islandPlace({ choice: 'top', notch: null, capsule: null, display, mac: true });
  openIslandWindow(place);
  heard['island:ready']?.();
  // Lets the pending promise callbacks run. Until one has set `ready`, `drawIsland` returns
  // without drawing.
  await vi.advanceTimersByTimeAsync(0);
  drawIsland({ kind: 'control' } as IslandState, place);
  heard['island:hits']?.([{ x: 0, y: 0, w: 100, h: 30 }]);

  let asideMs = 0;
  for (let ms = 0; ms < 20_000; ms += 100) {
    // Not awaited, because it waits on the fake clock, which only the next line advances.
    if (ms % 2000 === 0) void dodgeIsland(place.bounds);
    await vi.advanceTimersByTimeAsync(100);
    const last = host.sendTo.mock.calls.findLast(([, channel]) => channel === 'island:dodge');
    if (last?.[2]) asideMs += 100;
  }
  // The action at 0 s holds the island aside until 2.5 s, and the one at 2 s extends that only to
  // 2.6 s. The next, at 4 s, starts afresh. That makes about 13 s of 20; a full hold for each
  // action would never let it return.
  expect(asideMs).toBeLessThan(15_000);
});
