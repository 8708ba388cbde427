/*
 * Checks that a look survives being written to an icon and read back, that unusable icons fall
 * back to the agent's id, and that equal seeds give equal results.
 */
import { expect, test } from 'vitest';
import { drawCritter } from './drawing';
import { agentLookOf, BRAND_LOOK, critterColorOf, critterKindOf, hasDevilEars, lookIcon } from './look';

test('an agent gets the look that its icon was written from', () => {
  // The colon in the seed must not end it early.
  const icon = lookIcon('bunny', 'büro:7-m2x');
  expect(agentLookOf({ id: 'a1', icon, avatar_color: '#E2A04A' })).toEqual({
    seed: 'büro:7-m2x',
    kind: 'bunny',
    color: '#E2A04A',
  });
  expect(lookIcon(BRAND_LOOK.kind, BRAND_LOOK.seed)).toBe('critter:cat:zavi-bolm-iphone');
});

test.each([null, undefined, '', '🦊', 'critter:dragon:x', 'critter:cat:'])(
  'an agent with the icon %j gets a look derived from its id',
  (icon) => {
    const look = agentLookOf({ id: 'agent-7', icon, avatar_color: 'red" onload="x' });
    // The fallback is never a bunny, unlike in `critterKindOf`, and the malformed colour becomes
    // null.
    expect(look).toEqual({ seed: 'agent-7', kind: hasDevilEars('agent-7') ? 'devil' : 'cat', color: null });
  },
);

test('seeds result in all kinds of mascots, and a seed always has the same colour', () => {
  const kinds = new Set(Array.from({ length: 60 }, (_, i) => critterKindOf(`seed-${i}`)));
  expect([...kinds].sort()).toEqual(['bunny', 'cat', 'devil']);
  // A changed hash or palette order would recolour existing mascots, and this fixed value reveals
  // it.
  expect(critterColorOf('abc')).toBe('#b0729f');
});

test('equal looks have equal drawings, which never contain the text of the seed', () => {
  const draw = (seed: string) => drawCritter(seed, 'cat', '#6f8fc4', false);
  expect(draw('a')).toBe(draw('a'));
  // A few of the 30 seeds may share a drawing.
  expect(new Set(Array.from({ length: 30 }, (_, i) => draw(`seed-${i}`))).size).toBeGreaterThan(25);
  expect(draw('<script>')).not.toContain('script');
});
