// @vitest-environment happy-dom
import type { StageCommand } from '@shared/ipc/kinds/stage';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isAside, Stage } from './stage';

const rect = { x: 100, y: 100, w: 50, h: 20 };
/**
 * Has no id of its own. The tests below address it as `ask`.
 */
const question = {
  kind: 'ask',
  text: 'Send it?',
  actions: [{ id: 'yes', label: 'Send', style: 'primary' }, { id: 'no' }],
};

const reply = vi.fn<(reply: object) => void>();
const hidden = vi.fn<(agents: readonly string[]) => void>();
let stage: Stage;
let seq = 0;

/**
 * Sends a command as an agent and returns its number, by which a test recognizes the reply. Each
 * call also replaces the stage's surroundings, so `asking` becomes false again unless `more` sets
 * it.
 */
function command(args: object, id = 'nora', more: Partial<StageCommand> = {}): number {
  stage.command({
    seq: ++seq,
    now: Date.now(),
    waitMs: 95_000,
    agent: { id, name: id, icon: null, avatarColor: null, guide: false },
    args,
    size: { width: 1000, height: 800 },
    capsule: null,
    reserved: [],
    asking: false,
    locale: 'en',
    platform: 'darwin',
    ...more,
  });
  return seq;
}
const shown = () => stage.state.items.map(({ key }) => key);

beforeEach(() => {
  // Must come before the stage is created, because the stage reads the clock for its initial
  // state.
  vi.useFakeTimers();
  stage = new Stage({ reply, hidden });
});
afterEach(() => {
  reply.mockClear();
  vi.useRealTimers();
});

test('a question accepts one answer, and its removal keeps a newer element with the same id', () => {
  const asked = command(question);
  const [item] = stage.state.items;
  stage.answer(item!, 'yes');
  // `item` is out of date here: the first answer replaced it in the state with a copy, so it is no
  // longer found. The next call passes that copy, which is refused because it already has an
  // answer.
  stage.answer(item!, 'no');
  stage.answer(stage.state.items[0]!, 'no');
  expect(reply.mock.calls).toEqual([[{ seq: asked, result: { answer: 'yes', by: 'user' } }]]);
  command({ kind: 'highlight', id: 'ask', rect });
  // Passes the 700 ms after which the answered question is removed. That removal looks for the
  // answered item itself and not its key, so the highlight with the same key stays.
  vi.advanceTimersByTime(5000);
  expect(stage.state.items.map(({ el }) => el.kind)).toEqual(['highlight']);
  expect(reply).toHaveBeenCalledTimes(1);
});

// The endings are functions because `stage` is only assigned in `beforeEach`, after this table is
// built.
test.each<[reason: string, end: () => void]>([
  ['timeout', () => vi.advanceTimersByTime(60_000)],
  ['dismissed', () => stage.dismiss(stage.state.items[0]!)],
  ['replaced', () => command({ kind: 'highlight', id: 'ask', rect })],
  ['removed', () => command({ op: 'remove', id: 'ask' })],
  ['cleared', () => command({ op: 'clear' })],
  ['screen_locked', () => stage.clear({ agentId: null, reason: 'screen_locked' })],
  ['hidden_by_user', () => stage.hideAll({ reason: 'hidden_by_user' })],
])('an open question that ends reports the reason: %s', (reason, end) => {
  const asked = command(question);
  // Another agent's clear must leave this question open, so no reply may have been sent yet.
  command({ op: 'clear' }, 'mats');
  expect(reply).not.toHaveBeenCalledWith(expect.objectContaining({ seq: asked }));
  end();
  expect(reply).toHaveBeenCalledWith({ seq: asked, result: { answer: null, reason } });
});

test('a question ends before its agent stops waiting', () => {
  const asked = command(question, 'nora', { waitMs: 9000 });
  // The timeout has to arrive at least 100 ms before the agent's wait of 9000 ms is over.
  vi.advanceTimersByTime(8900);
  expect(reply).toHaveBeenCalledWith({ seq: asked, result: { answer: null, reason: 'timeout' } });
});

// Without a pause, the question ends after 60 seconds. The 70 hidden seconds move this to 130, but
// the agent's wait sets a limit: with 90 seconds it ends at 89.5. With 50 seconds that limit falls
// within the hidden time, and the question ends there.
test.each([
  ['still gets its full time', 180_000, 130_000],
  ['ends when the agent stops waiting', 90_000, 89_500],
  ['ends while hidden when the agent stops waiting', 50_000, 49_500],
])('a question that an approval hides from the 10th to the 80th second %s', (_how, waitMs, endsAt) => {
  const start = Date.now();
  let ended = 0;
  // Records when the first reply is sent, since the loop below moves the clock in large steps.
  reply.mockImplementationOnce(() => (ended = Date.now() - start));
  const asked = command(question, 'nora', { waitMs });
  for (const [ms, asking] of [
    [10_000, true],
    [70_000, false],
    [60_000, false],
  ] as const) {
    // Time passes before the flag changes, so each flag applies to the following step. The
    // approval is therefore open from second 10 to 80, and the last step only lets the remaining
    // time run out.
    vi.advanceTimersByTime(ms);
    stage.surround({ ...stage.state.around, asking });
  }
  expect(reply.mock.calls).toEqual([[{ seq: asked, result: { answer: null, reason: 'timeout' } }]]);
  expect(ended).toBe(endsAt);
});

test('a full stage refuses new elements and keeps the existing ones', () => {
  const tip = (id: string, agent: string) => command({ kind: 'highlight', id, rect }, agent);
  const refused = () => (reply.mock.lastCall?.[0] as { error?: string } | undefined)?.error;
  command(question);
  command(question, 'mats');
  expect(refused()).toContain('Another question');
  // The question and a, b and c make four elements for this agent, so d is refused.
  for (const id of ['a', 'b', 'c', 'd']) tip(id, 'nora');
  expect(refused()).toContain('You already show 4 elements');
  // With a and b there are six elements on the stage, so c is refused although this agent has only
  // two.
  for (const id of ['a', 'b', 'c']) tip(id, 'mats');
  expect(refused()).toContain('already shows 6 elements');
  reply.mockClear();
  // An element with a known id replaces the old one. Two agents may use the same id.
  tip('a', 'mats');
  expect(reply).not.toHaveBeenCalled();
  // The replaced `mats:a` keeps its position in the list instead of moving to the end.
  expect(shown()).toEqual(['nora:ask', 'nora:a', 'nora:b', 'nora:c', 'mats:a', 'mats:b']);
  stage.hideAll({ reason: 'hidden_by_user' });
  // Each agent is named once, however many elements it had.
  expect(hidden.mock.lastCall).toEqual([['nora', 'mats']]);
});

test.each([
  ['highlight', { rect: { x: 2000, y: 0, w: 10, h: 10 } }],
  ['highlight', { rect: { x: 1, y: 1, w: 'wide', h: 10 } }],
  ['callout', { text: 'Here' }],
  ['ask', { text: 'Really?', actions: [{ label: 'Yes' }] }],
  ['card', { body: [{ type: 'video' }, null] }],
  ['window', { rect }],
])('an invalid %s is refused with an error: %#', (kind, args) => {
  const asked = command({ kind, ...args });
  // Refusals are sent at once by the stage. A valid element of these kinds would get no reply
  // here, because the page or the question's end triggers it.
  expect(reply).toHaveBeenCalledWith({ seq: asked, error: expect.stringContaining('could not show') });
  expect(shown()).toEqual([]);
});

test('all elements are hidden while an approval is open', () => {
  command({ kind: 'card', title: 'Trip' });
  command({ kind: 'card', title: 'Trip' }, 'mats');
  const aside = () => stage.state.items.map((item) => isAside(stage.state, item));
  // The flag hides the elements of both agents without removing them, so they return as soon as it
  // is false.
  stage.surround({ ...stage.state.around, asking: true });
  expect(aside()).toEqual([true, true]);
  stage.surround({ ...stage.state.around, asking: false });
  expect(aside()).toEqual([false, false]);
});

test('an element that makes way for an agent’s mouse reappears after a moment', () => {
  command({ kind: 'card', title: 'Trip' });
  stage.dodge(['nora:card']);
  expect([...stage.state.aside]).toEqual(['nora:card']);
  vi.advanceTimersByTime(2500);
  expect([...stage.state.aside]).toEqual([]);
  stage.clear({ agentId: 'nora', reason: 'run_ended' });
  // The dodge timer has already run, and removing the last element must also cancel the timer for
  // the next expiry.
  expect(vi.getTimerCount()).toBe(0);
});
