/*
 * Checks the rules for requests, errors, website addresses and vault lists by calling the
 * functions directly, without a link or a service. Requests go through `handle` with a test
 * account, so one case can cover the search, the permission checks and the choice of the field
 * together. The account's `asked` shows which calls reached 1Password, and so whether a refusal
 * came early enough.
 */
import { expect, test } from 'vitest';
import { classifyError, Refusal } from './failures';
import { handle } from './handle';
import { originOf } from './items';
import { ID_LIKE_TITLE, SECRET, testAccount } from './testing/account';
import { cleanVaults } from './vaults';

/**
 * Only the ids have to match the account: answers use its current titles, "Zavi Bolm" and "Team",
 * and "gone" is left out because the account has no such vault.
 */
const CHOSEN = [
  { id: 'agents', title: 'an old name' },
  { id: 'team', title: '' },
  { id: 'gone', title: 'Gone' },
];

const ask = (op: string, params: object, account = testAccount()) =>
  handle(account.client, CHOSEN, op, params as Record<string, unknown>);

// Only the listed properties are compared. "Bank" is in a vault that wasn't chosen: if the request
// names that vault it gets vault_not_allowed, but with the title alone just not_found. An empty
// `require.vaults` allows nothing, whereas leaving it out sets no limit.
test.each<[string, object, object]>([
  ['an item by its title', { item: 'shop', field: 'password' }, { value: SECRET, vault_title: 'Zavi Bolm' }],
  [
    'an item by vault and title',
    { item: 'TEAM/mail', field: 'username' },
    { value: 'mira', vault_id: 'team' },
  ],
  ['a title that exists in two vaults', { item: 'mail', field: 'password' }, { code: 'ambiguous' }],
  ['a title that looks like an id', { item: ID_LIKE_TITLE, field: 'password' }, { code: 'not_found' }],
  ['a vault that wasn’t chosen', { item: 'Privat/Bank', field: 'password' }, { code: 'vault_not_allowed' }],
  ['a title that exists only in such a vault', { item: 'Bank', field: 'password' }, { code: 'not_found' }],
  ['a vault that doesn’t exist', { item: 'None/Bank', field: 'password' }, { code: 'not_found' }],
  ['no item', { item: ' ', field: 'password' }, { code: 'bad_request' }],
  ['an unsupported field', { item: 'shop', field: 'notes' }, { code: 'bad_request' }],
  ['a password by its German title', { item: 'door', field: 'password' }, { value: SECRET }],
  ['a missing field', { item: 'door', field: 'username' }, { code: 'field_missing' }],
  ['a one-time password', { item: 'shop', field: 'totp' }, { value: '123456' }],
  [
    'an invalid one-time password',
    { item: 'shop', field: 'named', name: 'stale' },
    { code: 'field_missing' },
  ],
  ['a field name that exists twice', { item: 'shop', field: 'named', name: 'api' }, { code: 'ambiguous' }],
  [
    'a field in a section',
    { item: 'shop', field: 'named', name: 'api', section: 'live' },
    { value: 'key-b' },
  ],
  [
    'a section that doesn’t exist',
    { item: 'shop', field: 'named', name: 'api', section: 'x' },
    { code: 'field_missing' },
  ],
  [
    'an item outside the vaults that the request names',
    { item: 'team/mail', field: 'password', require: { vaults: ['agents'] } },
    { code: 'vault_not_allowed' },
  ],
  [
    'an item although the request names no vault',
    { item: 'shop', field: 'password', require: { vaults: [] } },
    { code: 'vault_not_allowed' },
  ],
  [
    'an item without the required tag',
    { item: 'door', field: 'password', require: { tag: 'zavi-terminal' } },
    { code: 'terminal_not_allowed' },
  ],
  [
    'an item with the required tag',
    { item: 'shop', field: 'password', require: { tag: 'zavi-terminal' } },
    { value: SECRET },
  ],
])('gives the right answer when an agent requests %s', async (_, params, expected) => {
  const account = testAccount();
  expect(await ask('resolve', params, account)).toMatchObject(expected);
  // The right code isn't enough: the vault that wasn't chosen must not even be read.
  expect(account.asked.filter((call) => call.includes('private'))).toEqual([]);
});

test('refuses an item that claims to be in another vault', async () => {
  const account = testAccount();
  const { get } = account.client.items;
  // The item is found in "agents" but names "private" as its vault. resolveField compares both ids
  // and refuses, although the search itself succeeded.
  account.client.items.get = async (...which) => ({ ...(await get(...which)), vaultId: 'private' });
  expect(await ask('resolve', { item: 'shop', field: 'password' }, account)).toEqual({
    ok: false,
    code: 'vault_not_allowed',
  });
});

test('a list describes items without their values, and says if it is incomplete', async () => {
  const account = testAccount();
  const vaults = [
    { id: 'agents', title: 'Zavi Bolm' },
    { id: 'team', title: 'Team' },
  ];
  expect(await ask('vaults', {}, account)).toEqual({ ok: true, vaults });
  const found = await ask('list', { search: 'SHOP.example' }, account);
  expect(found).toEqual({
    ok: true,
    vaults,
    count: 1,
    total_matches: 1,
    items: [
      {
        id: expect.any(String),
        title: 'Shop',
        category: 'Login',
        vault: 'Zavi Bolm',
        vault_id: 'agents',
        websites: ['https://shop.example'],
        domains: ['shop.example'],
        has_username: false,
        has_password: true,
        has_totp: true,
        terminal: true,
      },
    ],
  });
  // The search ignores everything after the host in a website's address.
  expect(await ask('list', { search: 'next=start' }, account)).toMatchObject({ count: 0 });

  const [first] = account.items;
  // The copies differ only in their id. With the 5 items that match already, 65 are found, and the
  // listing stops at 50.
  for (let n = 0; n < 60; n++) account.items.push({ ...first!, id: `more${n}` });
  const all = await ask('list', {}, account);
  expect(all).toMatchObject({ count: 50, total_matches: 65, truncated: true });
  // JSON escapes quotes and backslashes, so the password is escaped the same way and its outer
  // quotes are cut off. Otherwise a password with such characters would go unnoticed.
  expect(JSON.stringify(all)).not.toContain(JSON.stringify(SECRET).slice(1, -1));
});

test('1Password isn’t called without a chosen vault or for an unknown operation', async () => {
  const { client, asked } = testAccount();
  expect(await handle(client, [], 'vaults', {})).toEqual({ ok: false, code: 'not_connected' });
  // Objects inherit toString, so a plain lookup in OPERATIONS would find a function. isOperation
  // accepts own keys only.
  expect(await handle(client, CHOSEN, 'toString', {})).toEqual({ ok: false, code: 'bad_request' });
  expect(asked).toEqual([]);
});

/**
 * The class doesn't set `name`, which therefore stays "Error", and the message below is only "?".
 * The class itself is all that marks the error.
 */
class DesktopSessionExpiredError extends Error {}

test.each([
  [new Refusal('ambiguous'), 'ambiguous'],
  [new Error('IPC operation failed: -3'), 'sdk_off'],
  [new Error('account “Mira”\nnot found'), 'sdk_off'],
  [new Error('1Password desktop application not found'), 'app_missing'],
  [new Error('The user declined'), 'denied'],
  [new DesktopSessionExpiredError('?'), 'locked'],
  [new Error('Timed out'), 'locked'],
  [Object.assign(new Error('rate limit'), { code: 'E_SECRET' }), 'failed'],
])('the error "%s" has the code %s', (error, code) => expect(classifyError(error)).toBe(code));

test.each([
  ['Shop.example/a?b', 'https://shop.example'],
  ['HTTP://shop.example:80/', 'http://shop.example'],
  ['shop.example:8443', 'https://shop.example:8443'],
  ['ssh://shop.example', null],
  ['not an address', null],
  ['', null],
])('%s has the origin %s', (text, origin) => expect(originOf(text)).toBe(origin));

test('invalid, repeated and surplus vaults are dropped', () => {
  const many = Array.from({ length: 30 }, (_, n) => ({ id: `v${n}`, title: 'x'.repeat(200) }));
  // Ids are trimmed before they are compared, so " a " and "a" are one vault. The id of 65
  // characters is dropped, whereas a title that is too long is shortened, below from 200 to 120.
  expect(cleanVaults([{ id: ' a ' }, { id: 'a' }, { id: 7 }, null, { id: 'x'.repeat(65) }])).toEqual([
    { id: 'a', title: '' },
  ]);
  expect(cleanVaults(many)).toHaveLength(20);
  expect(cleanVaults(many)[0]?.title).toHaveLength(120);
  expect(cleanVaults('a')).toEqual([]);
});
