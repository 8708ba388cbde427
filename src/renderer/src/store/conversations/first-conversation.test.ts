// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { onNews } from '@/lib/live-news';
import { isCursorLeft } from '@/store/place/late-places';
import { channelInPlace } from '@/store/place/visibility';
import { emptyWorkspace } from '@/store/session/workspace';
import { AGENT, channel, ME, TestService } from '@/store/testing/service';
import { openBoardView } from '../panels';
import { getState } from '../state';
import { putChannel } from './channel-list';
import { leaveAwaitedPlace, openChannel, openDmWithAgent, removeChannels } from './channels';
import { openThread } from './threads';

let service: TestService;
beforeEach(() => {
  service = new TestService();
  openChannel('general');
});

const DM = `dm-${AGENT}`;
const made = channel(DM, {
  kind: 'dm',
  members: [
    { type: 'user', id: ME },
    { type: 'agent', id: AGENT },
  ],
});

const begin = async () => {
  const held = service.hold('openDm');
  const opening = openDmWithAgent(AGENT);
  return { opening, answer: await held };
};

test.each<[string, () => void, string | null]>([
  ['waits there', () => {}, DM],
  ['asks again', () => void openDmWithAgent(AGENT), DM],
  ['goes to another channel', () => openChannel('random'), 'random'],
  ['goes back to where they came from', () => void leaveAwaitedPlace(), 'general'],
  ['goes to the board', openBoardView, null],
  ['wants to speak with another agent', () => void openDmWithAgent('other'), null],
  ['hears of it live first', () => putChannel(made), DM],
  ['loses the place that they came from', () => removeChannels(['general']), DM],
])('the channel before is closed at once; a late answer finds who %s', async (_who, meanwhile, place) => {
  const { opening, answer } = await begin();
  expect(channelInPlace(getState())).toBe(null);
  void service.hold('openDm');
  meanwhile();
  answer.answer();
  // Whatever is to be said there finds its way all the same.
  await expect(opening).resolves.toBe(DM);
  const asked = service.calls.filter(([method, agentId]) => method === 'openDm' && agentId === AGENT);
  expect([channelInPlace(getState()), asked.length]).toEqual([place, 1]);
});

test('a thread of the place before goes with it, one that was opened since stays', async () => {
  const root = service.write({ channel_id: 'random' });
  await openThread(service.write());
  const { opening, answer } = await begin();
  expect(getState().openThreadId).toBe(null);
  await openThread(root);
  answer.answer();
  await opening;
  expect([getState().activeChannelId, getState().openThreadId]).toEqual([DM, root.id]);
});

test('what can’t be made leads back without taking the cursor, and says so once', async () => {
  const told: string[] = [];
  const end = onNews('bolm-dm-failed', ({ agentId }) => told.push(agentId));
  const { opening, answer } = await begin();
  const again = openDmWithAgent(AGENT);
  answer.fail(500);
  expect(await Promise.all([opening, again])).toEqual([null, null]);
  expect([channelInPlace(getState()), isCursorLeft(), told]).toEqual(['general', true, [AGENT]]);

  const second = await begin();
  removeChannels(['general']);
  second.answer.fail(500);
  expect(await second.opening).toBeNull();
  expect([channelInPlace(getState()), 'random' in getState().lists]).toEqual(['random', true]);

  const lost = await begin();
  putChannel(made);
  lost.answer.fail(0);
  await expect(lost.opening).resolves.toBe(DM);
  expect([channelInPlace(getState()), told]).toEqual([DM, [AGENT, AGENT]]);
  end();
});

test('an answer for the workspace before opens nothing', async () => {
  const { opening, answer } = await begin();
  emptyWorkspace();
  answer.answer();
  await expect(opening).resolves.toBe(null);
  expect(getState()).toMatchObject({ channels: [], awaitedAgentId: null, activeChannelId: null });
});
