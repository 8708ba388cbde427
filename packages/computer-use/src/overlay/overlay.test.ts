/*
 * The tests drive the capsule as its pages do, by calling the IPC listeners it registers, and as
 * agents do, through the exported overlay functions. They then read the window's bounds, the last
 * payloads sent to the page, and the calls to `fetch`. Time is fake, so delays are checked to the
 * millisecond. The capsule's state and its listeners outlive a test. The cleanup after each test
 * therefore has to close the capsule and let its timers run out before the next one starts.
 */
import type { CapsulePayload, GooFrame } from '@shared/capsule/payload';
import { type BrowserWindow, type Point, type Rectangle, screen } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  overlayActivity,
  overlayCommand,
  overlayControl,
  overlayDodge,
  overlayEvents,
  overlayRect,
  overlayReset,
  registerOverlayIPC,
} from '../overlay';
import type { ToolRequest } from '../requests';
import { isStopped } from '../stopped-runs';
import { provideDependencies } from '../testing/dependencies';
import { HostWindow } from '../testing/host-window';

/**
 * The centre is at x = 960, where the drag tests take hold of the capsule.
 */
const HOME = { x: 780, y: 0, width: 360, height: 64 };

/**
 * The window opened last. A reopened capsule replaces it, so a test that needs the earlier one
 * must keep its own reference.
 */
let window: HostWindow;
/**
 * While this is null, the host reports no main window, and Stop goes to the service.
 */
let mainPage: { isLoading(): boolean } | null = null;
/**
 * There is no default: a test in which Stop reaches the service must set this first.
 */
let answer: () => Promise<Response>;
const listeners: Record<string, (argument?: unknown) => void> = {};
const sent = vi.fn<(kind: string, channel: string, ...args: unknown[]) => void>();
const fetched = vi.fn<(address: string) => void>();

/**
 * Calls the listener as if a page had sent the message. Advancing by 0 ms lets promises and timers
 * that are already due finish, so that a test can check the result at once.
 */
const say = async (channel: string, argument?: unknown) => {
  listeners[channel]?.(argument);
  await vi.advanceTimersByTimeAsync(0);
};
/**
 * Takes the newest message on a channel; index 2 is the first argument after the window kind and
 * the channel. If nothing was sent, the result is undefined despite the type.
 */
const lastSent = <T>(channel: string) => sent.mock.calls.findLast(([, name]) => name === channel)?.[2] as T;
const state = () => lastSent<CapsulePayload>('overlay:state');
/**
 * The run id is the agent id plus "1": agent `nora` works in run `nora1`. The tests rely on this
 * when they end or stop a run.
 */
const request = (id: string, more: Partial<ToolRequest> = {}): ToolRequest => ({
  tool_use_id: 'x',
  tool: 'os_screenshot',
  run_id: `${id}1`,
  agent: { id, name: id },
  ...more,
});
/**
 * The order matters: the step opens the window, and only the page's ready message makes it
 * visible.
 */
async function work(id: string): Promise<void> {
  overlayActivity(request(id), 'run');
  await vi.advanceTimersByTimeAsync(0);
  await say('overlay:ready');
}
/**
 * The position stays mocked until the next call. The 16 ms give the code that polls the cursor
 * time to notice the move.
 */
async function pointer(point: Point): Promise<void> {
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue(point);
  await vi.advanceTimersByTimeAsync(16);
}

beforeEach(() => {
  vi.useFakeTimers();
  // The address is recorded before the answer is made, so requests that fail are counted too.
  vi.stubGlobal('fetch', (address: string) => {
    fetched(address);
    return answer();
  });
  provideDependencies({
    host: {
      apiUrl: 'https://service',
      getToken: () => 'token',
      // Read on each call, so a test can add a main page after the dependencies were provided.
      getBolmWindow: () => mainPage && { webContents: mainPage },
      openWindow: (_kind: string, { x, y, width, height }: Rectangle) => {
        window = new HostWindow();
        window.bounds = { x, y, width, height };
        return window as unknown as BrowserWindow;
      },
      sendTo: sent,
      listen: (channel: string, listener: (argument?: unknown) => void) => {
        listeners[channel] = listener;
      },
    } as never,
  });
  // Registered once, because `listeners` is kept between tests. The dependencies must be provided
  // first, since they supply `listen`.
  if (!listeners['overlay:ready']) registerOverlayIPC();
});

// The 61 seconds cover the closing animation and the minute after which a hidden window is
// destroyed. A timer that is still pending then has leaked and fails the test. This has to happen
// before the real timers return.
afterEach(async () => {
  await say('overlay:home');
  overlayReset();
  await vi.advanceTimersByTimeAsync(61_000);
  expect(vi.getTimerCount()).toBe(0);
  mainPage = null;
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('the capsule appears with the first step, shrinks with a delay, and leaves with the last agent', async () => {
  overlayActivity(request('nora'), 'run');
  await vi.advanceTimersByTimeAsync(0);
  // The window already exists, but it stays hidden and gets no state until its page is ready.
  expect([window.visible, sent.mock.calls]).toEqual([false, []]);
  await say('overlay:ready');
  expect([window.visible, window.bounds]).toEqual([true, HOME]);
  await work('ben');
  await say('overlay:list', true);
  expect(window.bounds).toEqual({ ...HOME, height: 176 });
  await say('overlay:list', false);
  // Growing is immediate, but shrinking waits 260 ms: after 259 ms the height is still that of the
  // open list.
  await vi.advanceTimersByTimeAsync(259);
  expect(window.bounds.height).toBe(176);
  await vi.advanceTimersByTimeAsync(1);
  expect(window.bounds).toEqual(HOME);

  const ended = vi.fn();
  overlayEvents.on('ended', ended);
  await say('bolm:overlay-run', { agentId: 'nora', runId: 'nora1', status: 'completed' });
  // A run that doesn't belong to the session must not end it, so `ended` has been emitted for
  // `nora` alone.
  await say('bolm:overlay-run', { agentId: 'ben', runId: 'elsewhere', status: 'completed' });
  expect(ended.mock.calls).toEqual([['nora']]);
  await say('bolm:overlay-run', { agentId: 'ben', runId: 'ben1', status: 'completed' });
  // An ended session stays for 4000 ms, and the timer that removes it adds a margin of 20 ms. At
  // 4100 ms the list is empty while the window is still closing.
  await vi.advanceTimersByTimeAsync(4100);
  expect([state().agents, window.visible, overlayControl()]).toEqual([[], true, null]);
  await vi.advanceTimersByTimeAsync(320);
  // The window is hidden first and kept for a while, so that a new step could use it again.
  expect([window.visible, window.destroyed]).toEqual([false, false]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(window.destroyed).toBe(true);
});

test('an agent is shown as waiting for as long as its latest question is open', async () => {
  // The returned function closes this one question.
  const ask = () => overlayActivity(request('nora', { tool: 'os_screen_ui', args: { kind: 'ask' } }), 'run');
  const step = () => overlayControl()?.agents[0]?.step.kind;
  const replaced = ask();
  const answered = ask();
  // Closing the older question must not clear the waiting state, because the newer one is still
  // open.
  replaced();
  expect(step()).toBe('ask');
  answered();
  expect(step()).toBe('other');
});

test('a busy agent without steps stays without being rendered again, and leaves as soon as it is idle', async () => {
  await say('bolm:overlay-status', { agentId: 'nora', state: 'working' });
  await work('nora');
  // From here on, a count of 0 proves that waiting alone causes no rendering.
  sent.mockClear();
  await vi.advanceTimersByTimeAsync(14 * 60_000);
  expect([window.visible, sent.mock.calls.length]).toEqual([true, 0]);
  // The last step is far more than three minutes old, so the busy mark was all that kept the
  // agent.
  await say('bolm:overlay-status', { agentId: 'nora', state: 'idle' });
  expect([state().agents, overlayControl()]).toEqual([[], null]);
});

test('after a change of organisation, even a busy agent leaves after three minutes without a step', async () => {
  await say('bolm:overlay-status', { agentId: 'nora', state: 'working' });
  await work('nora');
  // The new context drops the busy marks, so the limit of three minutes applies again. The checks
  // at 179 and 181 seconds enclose it.
  await say('bolm:overlay-context', 'o-2');
  await vi.advanceTimersByTimeAsync(179_000);
  expect(overlayControl()?.agents).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(overlayControl()).toBeNull();
});

test('a crashed page is reopened while an agent is at work', async () => {
  await work('nora');
  // Kept because reopening assigns a new window to `window`.
  const crashed = window;
  crashed.webContents.emit('render-process-gone');
  await vi.advanceTimersByTimeAsync(5000);
  // The new page must report that it is ready as well, otherwise the window stays hidden.
  await say('overlay:ready');
  expect([window === crashed, window.visible, state().agents.length]).toEqual([false, true, 1]);
});

test('under a resting pointer, rows keep their places while an agent is at work', async () => {
  await work('nora');
  await work('ben');
  await pointer({ x: 900, y: 30 });
  await vi.advanceTimersByTimeAsync(60);
  // Without the pointer, this row would leave after four seconds; below it is still there after
  // twenty.
  await say('bolm:overlay-run', { agentId: 'nora', runId: 'nora1', status: 'completed' });
  const names = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return state().agents.map(({ id }) => id);
  };
  expect(await names(20_000)).toEqual(['ben', 'nora']);
  const place = state().agents[1]?.cameAt;
  // The new step starts a new session, so its count is 1 again, but it takes over `cameAt` from
  // the row that was held in place.
  await work('nora');
  expect(state().agents[0]).toMatchObject({ id: 'nora', steps: 1, cameAt: place });
  await say('bolm:overlay-run', { agentId: 'nora', runId: 'nora1', status: 'completed' });
  // With the pointer elsewhere, the ended row may leave. `ben` stays, as his last step is less
  // than three minutes old.
  await pointer({ x: 0, y: 900 });
  expect(await names(8500)).toEqual(['ben']);
});

test('a step during the closing animation keeps the capsule visible', async () => {
  await work('nora');
  overlayReset();
  // The capsule is still closing at this point. If the new step left the pending hide in place,
  // the window would disappear during the second that follows.
  await vi.advanceTimersByTimeAsync(200);
  await work('nora');
  await vi.advanceTimersByTimeAsync(1000);
  expect([window.visible, state().agents.length]).toEqual([true, 1]);
});

test("the capsule makes room for an agent's click and returns afterwards", async () => {
  await work('nora');
  const gone = overlayDodge(800, 30);
  await vi.advanceTimersByTimeAsync(59);
  const early = await Promise.race([gone.then(() => 'done'), Promise.resolve('waits')]);
  await vi.advanceTimersByTimeAsync(1);
  await gone;
  // The capsule moves to the right of the click by twice the margin of 16: 800 + 32 = 832.
  expect([early, overlayRect()]).toEqual(['waits', { ...HOME, x: 832 }]);
  // The capsule takes clicks while it is aside, so that Stop works even if the agent keeps clicking.
  await pointer({ x: 900, y: 30 });
  await vi.advanceTimersByTimeAsync(60);
  expect(window.takesClicks).toBe(true);
  // This click is far below the capsule, so it gives no reason to move it again.
  await overlayDodge(100, 900);
  await vi.advanceTimersByTimeAsync(2400);
  expect(overlayRect()?.x).toBe(832);
  await vi.advanceTimersByTimeAsync(100);
  expect(overlayRect()).toEqual(HOME);
});

test('a capsule that is dragged away from the top edge stays where it is released', async () => {
  await work('nora');
  await pointer({ x: 960, y: 20 });
  await say('overlay:drag', 'start');
  // The pointer has moved 59 px, which is within the magnet's 60, so the capsule stays docked.
  await pointer({ x: 960, y: 79 });
  expect([window.bounds, state().docked]).toEqual([HOME, true]);
  await pointer({ x: 960, y: 120 });
  // At a distance of 100, t is 1 - (100 - 60) / 110 = 0.636. The window has a padding of 18 around
  // both shapes, cut off at the display's top edge: x = 780 - 18 = 762 and height = 100 + 64 + 18
  // = 182.
  expect(lastSent<GooFrame>('overlay:goo')).toMatchObject({ t: 0.636, capsule: { x: 18, y: 100 } });
  expect([window.bounds, state().docked, state().canHome]).toEqual([
    { x: 762, y: 0, width: 396, height: 182 },
    false,
    true,
  ]);
  // The capsule's own position is stored, not that of the window, which also shows the black drop above the capsule.
  await say('overlay:drag', 'end');
  await vi.advanceTimersByTimeAsync(260);
  expect([lastSent('overlay:goo'), window.bounds]).toEqual([null, { ...HOME, y: 100 }]);

  await pointer({ x: 960, y: 120 });
  await say('overlay:drag', 'start');
  await pointer({ x: 500, y: 620 });
  await say('overlay:drag', 'end');
  // The capsule follows the pointer by -460 and +500: x = 780 - 460 = 320 and y = 100 + 500 = 600.
  expect(window.bounds).toEqual({ ...HOME, x: 320, y: 600 });
  await say('overlay:home');
  expect(window.bounds).toEqual(HOME);
});

test.each([
  ['a click', async () => say('overlay:drag', 'end')],
  [
    'a drag without a release',
    async () => {
      await pointer({ x: 300, y: 700 });
      // Hiding the window breaks off the drag. The position reached so far must not be stored as
      // the person's choice.
      window.hide();
    },
  ],
])('the capsule stays at the top edge after %s', async (_what, end) => {
  await work('nora');
  await pointer({ x: 960, y: 20 });
  await say('overlay:drag', 'start');
  await end();
  // Another step shows the capsule again, and would reveal a wrongly stored place.
  await work('nora');
  await vi.advanceTimersByTimeAsync(300);
  expect([window.bounds, window.visible]).toEqual([HOME, true]);
});

/**
 * Makes a new response for each call, because a body can be read only once.
 */
const OK = async () => new Response('{}');

test('without the main page, Stop is sent to the service directly', async () => {
  await work('no/ra');
  // A 409 counts as a refusal: the run goes on, so it must not stay stopped on this computer. The
  // text in `detail` becomes the row's error.
  answer = async () => new Response('{"detail":"Gerade nicht"}', { status: 409 });
  await say('overlay:stop', 'no/ra');
  // The slash in the id has to be encoded, otherwise it would split the path.
  expect(fetched.mock.calls).toEqual([['https://service/bolm/agents/no%2Fra/stop']]);
  expect(state().agents).toMatchObject([{ stopError: 'Gerade nicht', stopping: false, stopped: false }]);
  expect(isStopped('no/ra', 'no/ra1')).toBe(false);
  answer = OK;
  await say('overlay:stop', 'no/ra');
  expect(state().agents).toMatchObject([{ stopError: null, stopped: true }]);
  // The row is gone after a minute, but its run stays stopped. Another run of the same agent is
  // not affected.
  await vi.advanceTimersByTimeAsync(60_000);
  expect([overlayControl(), isStopped('no/ra', 'no/ra1'), isStopped('no/ra', 'other')]).toEqual([
    null,
    true,
    false,
  ]);
});

test('if the main page does not answer, Stop is sent to the service, and a late answer is ignored', async () => {
  mainPage = { isLoading: () => false };
  answer = OK;
  await work('ida');
  await say('overlay:stop', 'ida');
  // A second Stop while the first is pending sends no second request.
  await say('overlay:stop', 'ida');
  const asked = sent.mock.calls.filter(([, channel]) => channel === 'bolm:overlay-stop');
  expect(asked).toEqual([['main', 'bolm:overlay-stop', { id: expect.any(Number), agentId: 'ida' }]]);
  // The run is already stopped on this computer before the main page has answered.
  expect([isStopped('ida', 'ida1'), fetched.mock.calls.length]).toEqual([true, 0]);
  // After this wait, the service is asked instead of the main page.
  await vi.advanceTimersByTimeAsync(8000);
  const { id } = lastSent<{ id: number }>('bolm:overlay-stop');
  // The id matches the request, so the answer is ignored because it is late, not because it is
  // unknown.
  await say('bolm:overlay-stop-result', { id, ok: false, error: 'late' });
  expect(fetched).toHaveBeenCalledOnce();
  expect(state().agents).toMatchObject([{ stopped: true, stopError: null }]);
});

test('Stop in the main window applies on this computer immediately, until the service refuses it', async () => {
  await work('mia');
  const reportStatus = (status: string) =>
    say('bolm:overlay-run', { agentId: 'mia', runId: 'queued', status });
  const stopped = () => ['mia1', 'queued', 'next'].map((run) => isStopped('mia', run));
  await reportStatus('stopping');
  // Both the run known from the step and the one named in the message are stopped, but not a later
  // one.
  expect(stopped()).toEqual([true, true, false]);
  await reportStatus('stop-refused');
  expect(stopped()).toEqual([false, false, false]);
  expect(state().agents).toMatchObject([{ id: 'mia', stopped: false }]);
});

// Unlike the 409 above, neither case says that the service refuses, so the run stays stopped here
// while the row shows the error.
test.each<[string, string, () => Promise<Response>]>([
  ['kim', 'offline', () => Promise.reject(new Error('offline'))],
  ['lou', 'HTTP 503', async () => new Response('', { status: 503 })],
])(
  'a Stop that failed without a refusal still applies on this computer: %s, %s',
  async (id, stopError, given) => {
    await work(id);
    answer = given;
    await say('overlay:stop', id);
    expect(state().agents).toMatchObject([{ id, stopError }]);
    expect(isStopped(id, `${id}1`)).toBe(true);
  },
);

test("an agent can change the capsule's size, also for the next agent, but can't hide it", async () => {
  const command = (args: object, access = 'control') =>
    overlayCommand(request('eva', { tool: 'os_overlay', args, agent: { id: 'eva', os_access: access } }));
  expect([command({ state: 'hidden' }), command({ state: 'minimized' }, 'off')]).toMatchObject([
    { error: { message: expect.stringContaining('Ausblenden geht nicht') } },
    { error: { message: 'Dieser Agent darf den Rechner nicht benutzen.' } },
  ]);
  // No agent is shown yet, so nothing is visible, but the size is kept and applies when `nora`
  // starts.
  expect(command({ state: 'minimized' })).toMatchObject({ result: { visible: false } });
  await work('nora');
  expect(state().mode).toBe('minimized');
  expect(command({ state: 'expanded' })).toEqual({ result: { ok: true, state: 'expanded', visible: true } });
});
