// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { onPageEvent } from '@/lib/page-events';
import { isAutoFocusPrevented } from '@/store/place/focus';
import { channelInPlace } from '@/store/place/visibility';
import { emptyWorkspace } from '@/store/session/workspace';
import { AGENT, channel, ME, TestService } from '@/store/testing/service';
import { currentPanel, openBoardView, openMembersPanel } from '../panels';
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
  ['the person waits', () => {}, DM],
  ['the person opens it again', () => void openDmWithAgent(AGENT), DM],
  ['the person opens another channel', () => openChannel('random'), 'random'],
  ['the person goes back', () => void leaveAwaitedPlace(), 'general'],
  ['the person opens the board', openBoardView, null],
  ['the person opens another new conversation', () => void openDmWithAgent('other'), null],
  ['the live event arrives first', () => putChannel(made), DM],
  ['the previous channel is deleted', () => removeChannels(['general']), DM],
])(
  'a new conversation opens once created, unless the person left it: %s',
  async (_case, meanwhile, place) => {
    const { opening, answer } = await begin();
    expect(channelInPlace(getState())).toBe(null);
    void service.hold('openDm');
    meanwhile();
    answer.answer();
    // The caller gets the channel id in any case, so that it can send a message there.
    await expect(opening).resolves.toBe(DM);
    const asked = service.calls.filter(([method, agentId]) => method === 'openDm' && agentId === AGENT);
    expect([channelInPlace(getState()), asked.length]).toEqual([place, 1]);
  },
);

test.each<[string, () => unknown]>([
  ['thread', () => openThread(service.write({ channel_id: 'random' }))],
  ['members panel in a narrow window', () => openMembersPanel('random')],
])(
  'a new conversation closes the open %s, but not one that is opened while it is created',
  async (_panel, open) => {
    await open();
    const { opening, answer } = await begin();
    expect(currentPanel(getState())).toBe(null);
    await open();
    const opened = currentPanel(getState());
    answer.answer();
    await opening;
    expect([getState().activeChannelId, currentPanel(getState())]).toEqual([DM, opened]);
  },
);

test('if a conversation can’t be created, the previous channel returns without taking the focus', async () => {
  const failedAgents: string[] = [];
  const end = onPageEvent('bolm-dm-failed', ({ agentId }) => failedAgents.push(agentId));
  const { opening, answer } = await begin();
  const again = openDmWithAgent(AGENT);
  answer.fail(500);
  expect(await Promise.all([opening, again])).toEqual([null, null]);
  expect([channelInPlace(getState()), isAutoFocusPrevented(), failedAgents]).toEqual([
    'general',
    true,
    [AGENT],
  ]);

  const second = await begin();
  removeChannels(['general']);
  second.answer.fail(500);
  expect(await second.opening).toBeNull();
  expect([channelInPlace(getState()), 'random' in getState().lists]).toEqual(['random', true]);

  const lost = await begin();
  putChannel(made);
  lost.answer.fail(0);
  await expect(lost.opening).resolves.toBe(DM);
  expect([channelInPlace(getState()), failedAgents]).toEqual([DM, [AGENT, AGENT]]);
  end();
});

test('a response for the previous workspace opens nothing', async () => {
  const { opening, answer } = await begin();
  emptyWorkspace();
  answer.answer();
  await expect(opening).resolves.toBe(null);
  expect(getState()).toMatchObject({ channels: [], awaitedAgentId: null, activeChannelId: null });
});
