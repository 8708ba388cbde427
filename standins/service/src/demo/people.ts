/*
 * Creates the demo's accounts and its two organisations. Both builders derive ids from short
 * names, `u_` plus the handle and `org_` plus the slug, and this is what ties the data together:
 * members are written as handles but stored under the same ids as the users. `currentOrg` is the
 * exception and takes the full id.
 */
import type { OrgRole } from '@/lib/records/people';
import type { Lang, OrgRow, User } from '../world/types';

/** The password of all demo accounts. It isn't used anywhere else. */
const PASSWORD = 'bolm-demo-2026';

/**
 * The id follows from the name: 'Bolm am Mac' becomes `pk_bolm-am-mac`. Two passkeys with the same
 * name would therefore get the same id.
 */
const passkey = (name: string) => ({
  id: `pk_${name.toLowerCase().replace(/\W+/g, '-')}`,
  name,
  createdAt: '2026-03-02T10:20:00.000Z',
  lastUsedAt: '2026-11-19T07:45:00.000Z',
});

/**
 * The set and the arrays are created per call, so accounts don't share them. `more` replaces whole
 * properties and doesn't add to them.
 */
const person = (handle: string, firstName: string, lastName: string, more: Partial<User> = {}): User => ({
  id: `u_${handle}`,
  email: `${handle}@example.com`,
  password: PASSWORD,
  firstName,
  lastName,
  handle,
  gender: null,
  timezone: 'Europe/Berlin',
  emailVerified: true,
  secondFactorSince: null,
  recoveryCodes: new Set(),
  passkeys: [],
  exports: [],
  currentOrg: 'org_nordlicht',
  settings: {},
  ...more,
});

/**
 * An account's `currentOrg` should be one in which it is a member. Sofia and Ben belong to the
 * rowing club alone, so they can't keep the default.
 */
export const people: User[] = [
  person('mira', 'Mira', 'Albrecht'),
  person('jonas', 'Jonas', 'Petersen', {
    secondFactorSince: '2026-03-02T10:15:00.000Z',
    passkeys: [passkey('Bolm am Mac')],
    recoveryCodes: new Set(['lampelampelampe2', 'lampelampelampe3']),
  }),
  person('lea', 'Lea', 'Sommer', { emailVerified: false }),
  person('paul', 'Paul', 'Okafor', {
    passkeys: [passkey('Bolm on Windows PC')],
    currentOrg: 'org_riverside',
    timezone: 'Europe/London',
  }),
  person('hannah', 'Hannah', 'Brandt'),
  person('tom', 'Tom', 'Lindner'),
  person('sofia', 'Sofia', 'Marino', { currentOrg: 'org_riverside', timezone: 'Europe/London' }),
  person('ben', 'Ben', 'Carter', { currentOrg: 'org_riverside', timezone: 'Europe/London' }),
];

/**
 * `id` comes without its prefix, because it also serves as the slug.
 */
const org = (id: string, name: string, lang: Lang, members: Record<string, OrgRole>): OrgRow => ({
  id: `org_${id}`,
  name,
  slug: id,
  avatar_url: null,
  lang,
  members: new Map(Object.entries(members).map(([handle, role]) => [`u_${handle}`, role])),
});

/** A workshop that builds lamps, and a rowing club. Some people are members of both. */
export const orgs: OrgRow[] = [
  org('nordlicht', 'Nordlicht Leuchten', 'de', {
    mira: 'owner',
    jonas: 'admin',
    lea: 'member',
    paul: 'member',
    hannah: 'member',
    tom: 'member',
  }),
  org('riverside', 'Riverside Rowing Club', 'en', {
    sofia: 'owner',
    paul: 'admin',
    mira: 'member',
    jonas: 'member',
    ben: 'member',
  }),
];
