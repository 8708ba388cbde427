/*
 * Feeds raw page values to the contract's schemas and checks what comes out: rounded numbers,
 * defaults for missing or wrong fields, filtered lists, and the error that a sign-in without a
 * token must give.
 */
import { expect, test } from 'vitest';
import { mainMessages, requests } from './contract';

test.each([
  ['bolm:set-badge', 3.7, 3],
  ['bolm:set-badge', -2, 0],
  ['bolm:set-badge', 'many', 0],
  ['bolm:autostart-set', { enabled: 'yes' }, { enabled: true }],
  ['bolm:tour-seen', { userId: 'u', version: 2.9 }, { userId: 'u', version: 2 }],
  ['bolm:tour-seen', undefined, { userId: '', version: 1 }],
  ['bolm:notify-clear', { keys: ['a', 1, 'b'] }, { keys: ['a', 'b'] }],
  ['bolm:notify-clear', { keys: 'a' }, { keys: [] }],
  ['bolm:device-grant', 'anything', 'screen'],
  ['bolm:download-lookup', null, []],
] as const)('%s cleans %j', (channel, sent, cleaned) => {
  expect(requests[channel].schema.parse(sent)).toEqual(cleaned);
});

test.each([undefined, 'token', {}, { token: '' }, { token: 7 }])('a sign-in needs a token: %j', (sent) => {
  const { error } = requests['bolm:set-session'].schema.safeParse(sent);
  expect(error?.issues[0]?.message).toBe('token missing');
});

test('the island gets the valid ones among the first 50 agents', () => {
  const agent = { id: 'a', name: 'Ada', mood: 'working', line: 7 };
  // The limit applies before validation. `slice(0, 50)` keeps the bored agent and 49 of the 80
  // good ones, then the mood enum drops the bored one, which leaves 49 and not 50.
  const sent = [{ ...agent, mood: 'bored' }, ...Array.from({ length: 80 }, () => agent)];
  const agents = mainMessages['bolm:island-agents'].schema.parse(sent);
  expect(agents).toHaveLength(49);
  expect(agents[0]).toMatchObject({ id: 'a', line: null, channelId: null });
});
