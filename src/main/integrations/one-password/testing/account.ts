import type { Item, ItemField, SecretClient } from '../client';

/** A password that may leave the application only encrypted. */
export const SECRET = 'correct-horse-1/ß"';
const OTP_SEED = 'otpauth://totp/x?secret=SEEDSEED';

const id = (name: string) => name.padEnd(26, '0').slice(0, 26);
/** A title that looks like an id. No item may be found by it. */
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

/** Returns a simulated 1Password account with three vaults, and a list of the calls that it received. */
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
    /** The error message of all calls; empty to let them succeed. */
    fails: '',
    /** Resolves once the person has confirmed. */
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
