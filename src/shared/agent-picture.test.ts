/*
 * Checks which picture addresses are accepted and which picture a notification gets. Nearly every
 * refused address is the good one with a single change, so each tests a different condition.
 */
import { expect, it } from 'vitest';
import { agentAvatarUrl, allowedAvatarUrl, BOLM_SITE, notifyImageFor } from './agent-picture';

const good = `${BOLM_SITE}/avatar/a-1.png`;

it('accepts only the addresses of agents’ pictures on the service’s own site', () => {
  const refused = [
    good.replace('https', 'http'),
    good.replace(BOLM_SITE, 'https://evil.example'),
    good.replace(BOLM_SITE, `${BOLM_SITE}:8443`),
    good.replace('//', '//me@'),
    `${good}#x`,
    `${good}?next=1`,
    good.replace('/avatar/', '/avatar/../x/'),
    `${good}?icon=${'x'.repeat(512)}`,
    42,
  ];
  // Comparing whole lists shows at once which address was wrongly accepted.
  expect(refused.map((address) => allowedAvatarUrl(address))).toEqual(refused.map(() => null));
  expect(allowedAvatarUrl(`${good}?icon=a&color=%23fff&v=1`)).toBe(`${good}?icon=a&color=%23fff&v=1`);
});

it('prefers the picture that came with the message, and always gives the guide the same look', () => {
  const guide = { id: 'g', kind: 'guide', icon: 'other', avatar_color: '#000000' };
  const address = `${BOLM_SITE}/avatar/g.png?icon=critter%3Acat%3Azavi-bolm-iphone&color=%23c8f25f&v=1`;
  expect(notifyImageFor({ id: 'g', image: good }, [guide])).toBe(good);
  // A refused picture isn't the end: the agent's own address is built instead, and the guide's
  // record with icon "other" and black has no influence on it.
  expect(notifyImageFor({ id: 'g', image: 'https://evil.example/a.png' }, [guide])).toBe(address);
  expect(notifyImageFor({ id: 'person' }, [guide])).toBeNull();
  expect(agentAvatarUrl({ id: 'a'.repeat(65) })).toBeNull();
});
