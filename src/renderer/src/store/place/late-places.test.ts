// @vitest-environment happy-dom
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { setDictating, watchWriting } from '@/lib/writing';
import { openChannel, openDmWithAgent } from '@/store/conversations/channels';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import { restoreThread } from '@/store/conversations/last-view';
import { openThreadById } from '@/store/conversations/threads';
import { AGENT, TestService } from '@/store/testing/service';
import { openAgentColumn } from '../panels';
import { counters, getState } from '../state';
import { awaitPlace } from './late-places';

let end: () => void;
// Writing, clicks into fields and dictation are noticed only while this watcher runs, so it spans
// all the tests.
beforeAll(() => {
  end = watchWriting();
});
afterAll(() => end());

let service: TestService;
// Each test gets one field outside a dialog and one inside, since the two are treated differently.
// It starts in `general`, so that opening `random` counts as navigation.
beforeEach(() => {
  service = new TestService();
  document.body.innerHTML = '<textarea></textarea><div role="dialog"><input /></div>';
  openChannel('general');
});

/**
 * The event must bubble to reach listeners above the field. Called without an argument, as in the
 * table below, it writes in the field outside the dialog.
 */
const write = (field = 'textarea') =>
  document.querySelector(field)!.dispatchEvent(new InputEvent('input', { bubbles: true }));

const press = (target: string) =>
  document.querySelector(target)!.dispatchEvent(new Event('pointerdown', { bubbles: true }));

// The last value tells whether the first request still stands. Asking for `here` again keeps it,
// while asking for `there` replaces it.
test.each<[string, () => void, boolean]>([
  ['waits', () => {}, true],
  ['writes in a dialog', () => write('input'), true],
  ['asks for the same view again', () => void awaitPlace('here'), true],
  ['writes', write, false],
  ['clicks into a text field', () => press('textarea'), false],
  ['clicks into a text field of a dialog', () => press('input'), true],
  ['clicks outside the text fields', () => press('[role=dialog]'), true],
  ['opens another channel', () => openChannel('random'), false],
  ['opens an agent', () => openAgentColumn(AGENT), false],
  ['opens a new conversation', () => void openDmWithAgent(AGENT), false],
  ['asks for another view', () => void awaitPlace('there'), false],
])(
  'a slowly loading view still opens unless the person has turned to something else: %s',
  (_does, meanwhile, awaited) => {
    // The request comes first and its answer is read only after the person has acted, as with a
    // view that finishes loading late.
    const isAwaited = awaitPlace('here');
    meanwhile();
    expect(isAwaited()).toBe(awaited);
  },
);

// Dictation that was already running isn't a sign that the person has turned away, but dictation
// that starts during the wait is.
test.each(['before', 'after'])('dictation cancels a view only if it began after the request: %s', (when) => {
  const dictation = {};
  const dictate = () => setDictating(dictation, true);
  if (when === 'before') dictate();
  const isAwaited = awaitPlace();
  if (when === 'after') dictate();
  expect(isAwaited()).toBe(when === 'before');
  // Ends the dictation under the same key, so that it doesn't run on into the next case.
  setDictating(dictation, false);
});

test.each<[string, (root: string, reply: string) => Promise<unknown>]>([
  ['a link', (root) => openThreadById('general', root)],
  [
    'a search',
    (root, reply) => jumpToMessage({ channelId: 'general', messageId: reply, threadRootId: root }),
  ],
  ['the last visit', (rootId) => restoreThread({ rootId, channelId: 'general' }, counters.loadGeneration)],
])('a thread that %s opens late doesn’t take the focus from a person who writes', async (_from, open) => {
  const root = service.write();
  const reply = service.write({ thread_root_id: root.id });
  // Each way of opening runs twice. The round with writing comes first, while no thread is open,
  // so null shows that the late thread stayed closed. The idle round then shows that the same call
  // does open it.
  for (const meanwhile of [write, () => {}]) {
    // The hold is set before the call, so that the request for messages is caught and the person
    // can act before the answer.
    const held = service.hold('listMessages');
    const opening = open(root.id, reply.id);
    const answer = await held;
    meanwhile();
    answer.answer();
    await opening;
    expect(getState().openThreadId).toBe(meanwhile === write ? null : root.id);
  }
});

test('a jump to a missing message doesn’t lead back if the person has opened another channel', async () => {
  const held = service.hold('listMessages');
  const jump = jumpToMessage({ channelId: 'general', messageId: 'gone' });
  const answer = await held;
  // The person leaves `general` before the 404 arrives, so the failed jump ends as `ok` and isn't
  // treated as a missing message.
  openChannel('random');
  answer.fail(404);
  await expect(jump).resolves.toBe('ok');
});
