/*
 * Plays the agent's and the hint page's side around the real command code. A fake host stores the
 * listeners that the package registers, so a test delivers a page message by calling the listener
 * of its channel, and `sent` records what goes the other way. A command settles through a reply, a
 * timeout, a closed window or the end of the agent's work, and the fake clock decides when.
 * Registration happens once for the whole file, so `afterEach` has to clear what one test would
 * leave to the next.
 */
import type { StageCommand } from '@shared/ipc/kinds/stage';
import { type BrowserWindow, powerMonitor, type Rectangle, screen } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { overlayActivity, overlayEvents, overlayReset, overlayStop, registerOverlayIPC } from '../overlay';
import { setPermissions } from '../policy/permissions';
import type { ToolRequest } from '../requests';
import { registerScreenUiIPC, screenUiCommand, screenUiDodge } from '../screen-ui';
import { provideDependencies } from '../testing/dependencies';
import { HostWindow } from '../testing/host-window';
import { withoutHints } from './around';
import { replyTimeoutMs, reservedAreas } from './rules';

const question = { kind: 'ask', text: 'Send it?', actions: [{ id: 'yes' }] };
/**
 * Covers x from 10 to 110 and y from 10 to 40, so the point (50, 20) used below lies inside.
 */
const hit = { x: 10, y: 10, w: 100, h: 30 };

let stage: HostWindow | null = null;
const listeners: Record<string, (argument?: unknown) => void> = {};
const sent = vi.fn<(kind: string, channel: string, ...args: unknown[]) => void>();

/**
 * Advances the clock by nothing: due timers run and pending promises move on, but no timeout comes
 * closer.
 */
const tick = () => vi.advanceTimersByTimeAsync(0);
/**
 * Returns the first payload of the newest message on a channel, or undefined if there was none
 * since the last `mockClear`.
 */
const lastSent = <T>(channel: string) => sent.mock.calls.findLast(([, name]) => name === channel)?.[2] as T;
const request = (args: object, id = 'nora', more: Partial<ToolRequest> = {}): ToolRequest => ({
  tool_use_id: 'x',
  tool: 'os_screen_ui',
  run_id: `${id}1`,
  agent: { id, name: id },
  args,
  ...more,
});
/**
 * `now` tells whether the command has settled. The race lists `answer` first, so a settled answer
 * wins, and 'open' means that it is still pending.
 */
const ask = (...given: Parameters<typeof request>) => {
  const answer = screenUiCommand(request(...given));
  return { answer, now: () => tick().then(() => Promise.race([answer, 'open'])) };
};
const layout = (hits: object[], agents = ['nora']) =>
  listeners['onscreen:layout']?.({ hits, agents, count: agents.length });

// Has to come after `listeners` and `sent`: the function is hoisted, but those constants can't be
// used before their lines have run.
registerOnce();
function registerOnce(): void {
  provideDependencies({
    host: {
      apiUrl: 'https://service',
      getToken: () => 'token',
      getBolmWindow: () => null,
      openWindow: (kind: string, { x, y, width, height }: Rectangle) => {
        const window = new HostWindow();
        window.bounds = { x, y, width, height };
        if (kind === 'stage') stage = window;
        return window as unknown as BrowserWindow;
      },
      sendTo: sent,
      listen: (channel: string, listener: (argument?: unknown) => void) => {
        listeners[channel] = listener;
      },
    } as never,
  });
  registerOverlayIPC();
  registerScreenUiIPC();
}

beforeEach(() => {
  vi.useFakeTimers();
  // The service never responds.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
});
// The order matters. Remaining timers, such as the 2500 ms for which a point is kept free, must
// run out while the clock is still fake, and `sent` is cleared last because the cleanup may send
// messages too.
afterEach(async () => {
  overlayReset();
  stage?.destroy();
  stage = null;
  await vi.advanceTimersByTimeAsync(61_000);
  sent.mockClear();
  vi.useRealTimers();
});

test("a command returns the page's first reply, shortened if it is an error", async () => {
  const first = ask({ kind: 'highlight' });
  expect(await first.now()).toBe('open');
  expect(lastSent('onscreen:command')).toBeUndefined();
  listeners['onscreen:ready']?.();
  await tick();
  const { seq } = lastSent<StageCommand>('onscreen:command');
  listeners['onscreen:reply']?.({ seq, error: 'x'.repeat(800) });
  // A second reply to the same `seq` must not replace the first.
  listeners['onscreen:reply']?.({ seq, result: {} });
  expect(await first.now()).toEqual({ error: 'x'.repeat(500) });

  const silent = [ask({ kind: 'highlight' }), ask({ ...question, ttl: 10 })];
  // Neither command gets a reply. For the highlight that is an error, but for the question it is a
  // normal result without an answer.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await Promise.all(silent.map(({ answer }) => answer))).toEqual([
    { error: 'On-screen hints did not respond.' },
    { result: { answer: null, reason: 'timeout' } },
  ]);
  const lost = ask({ kind: 'highlight' });
  await tick();
  stage?.destroy();
  expect(await lost.now()).toEqual({ error: 'The on-screen hints were closed.' });
});

// Without a deadline, the 30 s of hiding are added to the 15 s that a `ttl` of 10 allows, which
// makes 45 s. A deadline in 20 s isn't moved by hiding and ends the wait 1 s early, at 19 s.
test.each([
  ['has its time left', undefined, 45_000],
  ['ends with its agent', 20, 19_000],
])('a question that an approval hides for half a minute %s', async (_how, seconds, endsAt) => {
  const deadline = seconds && Date.now() / 1000 + seconds;
  const asked = ask({ ...question, ttl: 10 }, 'nora', { deadline });
  listeners['onscreen:ready']?.();
  await tick();
  // Both cases stop 10 ms before the end: 30,000 + 14,990 = 44,990 ms in the first, 18,990 + 0 ms
  // in the second, where the approval is still shown until then.
  const decided = withoutHints(() => vi.advanceTimersByTimeAsync(Math.min(30_000, endsAt - 10)));
  await decided;
  await vi.advanceTimersByTimeAsync(Math.max(0, endsAt - 30_010));
  expect(await asked.now()).toBe('open');
  await vi.advanceTimersByTimeAsync(10);
  expect(await asked.now()).toEqual({ result: { answer: null, reason: 'timeout' } });
});

test('if the page never loads, the command fails and the next one opens a new page', async () => {
  const first = ask(question);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await first.now()).toEqual({ error: 'On-screen hints are not available right now.' });
  // Keep the old window, since opening the next one overwrites `stage`. Nothing is awaited after
  // the next `ask`, so it has to open its window synchronously.
  const broken = stage;
  ask(question);
  expect([broken?.destroyed, stage === broken]).toEqual([true, false]);
});

test.each<[how: string, reason: string, end: () => void]>([
  ['Stop', 'run_ended', () => void overlayStop('nora')],
  ['lock', 'screen_locked', () => void powerMonitor.emit('lock-screen')],
  ['sign-out', 'reset', () => overlayReset()],
])('%s ends a question immediately, even while its page is loading', async (_how, reason, end) => {
  // First the page is still loading and the command waits unsent; then the page is ready and has
  // received it.
  for (const ready of [false, true]) {
    overlayActivity(request(question), 'run', false);
    const asked = ask(question);
    if (ready) listeners['onscreen:ready']?.();
    await tick();
    end();
    expect(await asked.now()).toEqual({ result: { answer: null, reason } });
    // Forget the command sent before the end, so that the check below sees just what a late
    // 'onscreen:ready' causes.
    sent.mockClear();
    listeners['onscreen:ready']?.();
    await tick();
    expect(lastSent('onscreen:command')).toBeUndefined();
    overlayReset();
  }
});

test('progress is shown in the capsule, without opening the stage', async () => {
  const done = { result: expect.objectContaining({ ok: true }) };
  expect(await ask({ kind: 'progress', id: 'up', value: 2 }).now()).toEqual(done);
  expect(await ask({ op: 'remove', id: 'up' }).now()).toEqual(done);
  expect(stage).toBeNull();
  // Without an id, only the page knows what has to be removed.
  expect(await ask({ op: 'remove' }).now()).toBe('open');
});

test('an agent whose hints were hidden can show none until its current work has ended', async () => {
  listeners['onscreen:hidden']?.(['nora']);
  const refused = { error: expect.stringContaining('hidden_by_user') };
  expect(await ask({ kind: 'progress' }).now()).toEqual(refused);
  expect(await ask({ kind: 'progress' }, 'mats').now()).toHaveProperty('result');
  overlayEvents.emit('ended', 'nora');
  expect(await ask({ kind: 'progress' }).now()).toHaveProperty('result');
  setPermissions({ screenUi: false });
  expect(await ask({ kind: 'progress' }).now()).toEqual({ error: expect.stringContaining('turned off') });
  // Switch it back on by hand: the settings are provided once for the whole file, and the tests
  // below show hints again.
  setPermissions({ screenUi: true });
});

test('the stage takes clicks only on its controls, and never where an agent acts', async () => {
  ask({ kind: 'card' });
  listeners['onscreen:ready']?.();
  await tick();
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue({ x: 50, y: 20 });
  layout([hit]);
  expect([stage?.visible, stage?.takesClicks]).toEqual([true, true]);
  // Not awaited yet: clicks must be off and the page told before the function first pauses.
  const gone = screenUiDodge(50, 20);
  expect([stage?.takesClicks, lastSent('onscreen:dodge')]).toEqual([false, { x: 50, y: 20 }]);
  // The page sent this layout before it knew that it has to make room.
  layout([hit]);
  expect(stage?.takesClicks).toBe(false);
  await vi.advanceTimersByTimeAsync(60);
  await gone;
  // After the 2500 ms the point is no longer kept free, and the control from the last layout takes
  // clicks again without a new report.
  await vi.advanceTimersByTimeAsync(2500);
  expect(stage?.takesClicks).toBe(true);

  // Moving the pointer away from a control doesn't hide it.
  await screenUiDodge(500, 500, false);
  expect(stage?.takesClicks).toBe(true);
  // While the pointer rests on a control, the stage would take a click anywhere.
  const elsewhere = screenUiDodge(500, 500);
  expect([stage?.takesClicks, lastSent('onscreen:dodge')]).toEqual([false, { x: 50, y: 20 }]);
  await vi.advanceTimersByTimeAsync(2500);
  await elsewhere;

  const bounds = { x: 0, y: 0, width: 800, height: 600 };
  vi.spyOn(screen, 'getPrimaryDisplay').mockReturnValue({ bounds, workArea: bounds } as Electron.Display);
  screen.emit('display-metrics-changed');
  expect(stage?.bounds).toEqual(bounds);
  // No agents means a count of 0, which hides the stage.
  layout([], []);
  expect([stage?.visible, stage?.takesClicks]).toEqual([false, false]);
  vi.restoreAllMocks();
});

test('the stage knows where the capsule is and when the person is asked for an approval', async () => {
  overlayActivity(request(question), 'run', false);
  await tick();
  listeners['overlay:ready']?.();
  await vi.advanceTimersByTimeAsync(300);
  const capsule = { x: 780, y: 0, w: 360, h: 64 };
  expect(lastSent('onscreen:around')).toMatchObject({ capsule, reserved: expect.arrayContaining([capsule]) });
  // The callback throws to show that `asking` is taken back even when an approval fails.
  const decided = withoutHints(async () => {
    expect(lastSent('onscreen:around')).toMatchObject({ asking: true });
    throw new Error('nobody answered');
  });
  await expect(decided).rejects.toThrow();
  expect(lastSent('onscreen:around')).toMatchObject({ asking: false });
});

// A question waits 5 s longer than its `ttl`, which counts as at least 1 s and at most 90 s: 0
// gives 6 s, 90.5 gives 95 s. A deadline shortens this to 1 s before it, but 1 s remains even if
// it has passed. Removing a question waits 5 s like other commands without an answer from the
// person.
test.each([
  [{ kind: 'ask', ttl: 0 }, null, 6000],
  [{ kind: 'ask' }, null, 65_000],
  [{ kind: 'ask', ttl: 90.5 }, null, 95_000],
  [{ kind: 'ask' }, 20_000, 19_000],
  [{ kind: 'ask' }, -5, 1000],
  [{ kind: 'ask', op: 'remove' }, null, 5000],
])('%j with a deadline of %s ms waits %d ms', (args, deadline, wait) => {
  expect(replyTimeoutMs(args, deadline, 0)).toBe(wait);
});

// The work area ends at 25 + 805 = 830, which leaves 900 - 830 = 70 at the bottom. The sides have
// no gap and yield no area.
test('the menu bar and the Dock are kept free', () => {
  const bounds = { x: 0, y: 0, width: 1440, height: 900 };
  expect(reservedAreas({ bounds, workArea: { ...bounds, y: 25, height: 805 } })).toEqual([
    { x: 0, y: 0, w: 1440, h: 25 },
    { x: 0, y: 830, w: 1440, h: 70 },
  ]);
});
