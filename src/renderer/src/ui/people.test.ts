/*
 * Checks how names become initials, how ids become colours, and which direct messages count as
 * being with one agent or between agents.
 */
import { expect, it } from 'vitest';
import { initialsOf } from './initials';
import { orgColor } from './org-mark';
import { dmAgentId, isAgentPairDm } from './people';

it.each([
  ['north-west team', 'NW'],
  ['Émile Zola Berg', 'ÉZ'],
  ['Mira', 'M'],
  ['  ', '·'],
  ['(3) fish', '3F'],
])('takes the initials of %j', (name, initials) => {
  expect(initialsOf(name)).toBe(initials);
});

it('always gives an organisation the same colour', () => {
  // "abc" hashes to 96354, and 96354 % 8 = 2 picks the third colour. The empty id keeps the hash
  // at 0 and gets the first.
  expect(['abc', 'a', ''].map(orgColor)).toEqual(['#127a5b', '#b4532a', '#2d3a8c']);
});

it('distinguishes direct messages with an agent from those between agents', () => {
  // An id that starts with "u" makes a person, and any other makes an agent.
  const dm = (...members: string[]) => ({
    kind: 'dm' as const,
    members: members.map((id) => ({ id, type: id.startsWith('u') ? ('user' as const) : ('agent' as const) })),
  });
  expect([dm('u1', 'a1'), dm('u1', 'a1', 'a2'), dm('a1'), dm('a1', 'a2')].map(dmAgentId)).toEqual([
    'a1',
    null,
    null,
    null,
  ]);
  expect([dm('a1'), dm('a1', 'a2'), dm('u1', 'a1')].map(isAgentPairDm)).toEqual([false, true, false]);
});
