/*
 * Checks the rules for rights, order, search and expiry with plain data, without rendering or an
 * API.
 */
import { expect, test } from 'vitest';
import type { OrgMember, OrgRole } from '@/lib/records/people';
import { isExpired, memberRights, shownMembers } from './members';

/**
 * The id equals the first name, so the tests can tell members apart by name. There is no last
 * name, so memberName returns the first name alone.
 */
const member = (first_name: string, role: OrgRole): OrgMember => ({
  user_id: first_name,
  email: `${first_name.toLowerCase()}@x.de`,
  first_name,
  role,
});

test.each([
  ['owner', 'admin', { changeRole: true, remove: true }],
  ['owner', 'member', { changeRole: true, remove: true }],
  ['admin', 'owner', { changeRole: false, remove: false }],
  ['admin', 'admin', { changeRole: false, remove: false }],
  ['admin', 'member', { changeRole: false, remove: true }],
  ['member', 'member', { changeRole: false, remove: false }],
] as const)('returns what an %s may do with an %s', (viewer, role, rights) => {
  // Each row of the table is checked twice: here against somebody else, and below against the
  // viewer's own id, where no role grants anything.
  expect(memberRights({ id: 'Me', role: viewer }, member('Other', role))).toEqual(rights);
  expect(memberRights({ id: 'Me', role: viewer }, member('Me', role))).toEqual({
    changeRole: false,
    remove: false,
  });
});

test('lists the highest roles first, then by name, and finds by name or address', () => {
  const all = [
    member('Zoe', 'member'),
    member('Änne', 'member'),
    member('Tom', 'admin'),
    member('Bo', 'owner'),
  ];
  const names = (...args: [filter: 'all' | 'admins', search: string]) =>
    shownMembers(all, ...args).map(({ user_id }) => user_id);
  // "Änne" before "Zoe" needs a comparison by locale. By character codes, "Ä" would come after
  // "Z".
  expect(names('all', '')).toEqual(['Bo', 'Tom', 'Änne', 'Zoe']);
  expect(names('admins', '')).toEqual(['Bo', 'Tom']);
  // The spaces and capitals are dropped, and "zoe@" is found in the address, since the name has no
  // "@".
  expect(names('all', ' ZOE@ ')).toEqual(['Zoe']);
});

test('an invitation expires even if the service still lists it as pending', () => {
  const invitation = { id: 'i', email: '', role: 'member' as const, status: 'pending' };
  const now = Date.parse('2026-05-02T00:00:00Z');
  // The end is the same moment as `now`, which already counts as expired.
  expect(isExpired({ ...invitation, expires_at: '2026-05-02T00:00:00Z' }, now)).toBe(true);
  expect(isExpired({ ...invitation, expires_at: '2026-05-03T00:00:00Z' }, now)).toBe(false);
});
