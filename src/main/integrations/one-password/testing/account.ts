import type { Item, ItemField, SecretClient } from '../client';

/** Nothing that leaves the application may hold it, unless it is sealed. */
export const SECRET = 'correct-horse-1/ß"';
const OTP_SEED = 'otpauth://totp/x?secret=SEEDSEED';

const id = (name: string) => name.padEnd(26, '0').slice(0, 26);
/** What nobody may find by its title. */
export const ID_LIKE_TITLE = id('gone');

const field = (name: string, fieldType: string, value: string, more: Partial<ItemField> = {}): ItemField => ({
  id: name,
  title: name,
  fieldType,
  value,
  ...more,
});

function login(vaultId: string, title: string, more: Partial<Item> = {}): Item {
  return {
    id: id(`${vaultId}${title.toLowerCase().replace(/\W/g, '')}`),
    title,
    category: 'Login',
    vaultId,
    websites: [{ url: `${title.toLowerCase()}.example/login?next=start` }],
    fields: [field('username', 'Text', 'mira'), field('password', 'Concealed', SECRET)],
    sections: [],
    tags: [],
    ...more,
  };
}

/** An account with three vaults, and what happened to it. */
export function testAccount() {
  const items = [
    login('agents', 'Shop', {
      tags: ['Zavi-Terminal'],
      fields: [
        field('password', 'Concealed', SECRET),
        field('totp', 'Totp', OTP_SEED, { details: { type: 'Otp', content: { code: '123456' } } }),
        field('stale', 'Totp', OTP_SEED, { details: { type: 'Otp', content: { errorMessage: 'no' } } }),
        field('a', 'Concealed', 'key-a', { title: 'API', sectionId: 's1' }),
        field('b', 'Concealed', 'key-b', { title: 'API', sectionId: 's2' }),
      ],
      sections: [
        { id: 's1', title: 'Test' },
        { id: 's2', title: 'Live' },
      ],
    }),
    login('agents', 'Mail'),
    login('team', 'Mail'),
    login('team', 'Door', { fields: [field('x', 'Concealed', SECRET, { title: 'Kennwort' })] }),
    login('team', ID_LIKE_TITLE),
    login('private', 'Bank'),
  ];
  const asked: string[] = [];
  const unkind = {
    /** What 1Password fails with. */
    fails: '',
    /** Settles once the person has confirmed. */
    confirmed: Promise.resolve(),
  };

  async function answer<T>(call: string, value: () => T): Promise<T> {
    asked.push(call);
    await unkind.confirmed;
    if (unkind.fails) throw new Error(unkind.fails);
    return value();
  }
  const inVault = (vault: string) => items.filter((item) => item.vaultId === vault);
  const client: SecretClient = {
    vaults: {
      list: () =>
        answer('vaults', () =>
          ['agents', 'team', 'private'].map((vault) => ({
            id: vault,
            title: { agents: 'Zavi Bolm', team: 'Team', private: 'Privat' }[vault] ?? '',
            activeItemCount: inVault(vault).length,
          })),
        ),
    },
    items: {
      list: (vault) => answer(`list ${vault}`, () => inVault(vault)),
      get: (vault, item) => answer(`get ${vault}`, () => inVault(vault).find((each) => each.id === item)!),
      getAll: (vault, ids) =>
        answer(`get ${vault}`, () => ({
          individualResponses: ids.map((each) => ({ content: inVault(vault).find((i) => i.id === each) })),
        })),
    },
  };
  return { client, items, asked, unkind };
}

export type TestAccount = ReturnType<typeof testAccount>;
