// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Mailbox, MailboxBody, MailPreset } from '@/lib/api/mailboxes';
import { setApi } from '@/store/state';
import {
  draftFromMailbox,
  hasPreset,
  isDraftValid,
  MAILBOX_DRAFT_DEFAULTS,
  mailboxDraftKey,
  mailboxPayload,
} from './draft';
import { useMailboxEditor } from './use-mailbox-editor';

/**
 * The ports and the encryption differ from the form's defaults (993, 465 and ssl), so that a test
 * can tell servers that were filled in from untouched ones.
 */
const servers = (domain: string) => ({
  imap_host: `imap.${domain}`,
  imap_port: 143,
  imap_tls: 'starttls' as const,
  smtp_host: `smtp.${domain}`,
  smtp_port: 587,
  smtp_tls: 'starttls' as const,
});
/**
 * The user name differs from the address, so it doesn't follow when the address changes. The
 * stored password keeps the form valid without a typed one, but only for this address.
 */
const stored: Mailbox = {
  ...servers('old.example'),
  id: '1',
  address: 'old@old.example',
  username: 'old',
  has_password: true,
  send_mode: 'send',
  state: 'ok',
};

/** The addresses whose servers were looked up. */
let asked: string[];
/**
 * Answers like a service that doesn't have the endpoint.
 */
const missing = async () => {
  throw new ApiError(404, 'Not Found');
};

function serve(api: Partial<Record<keyof ApiClient, unknown>>) {
  const preset = async (address: string): Promise<MailPreset> => {
    asked.push(address);
    return { ...servers(address.split('@')[1]!), source: 'guess' };
  };
  const list = async () => ({ mailboxes: [], legacy: false });
  setApi({ listMailboxes: list, mailPresets: preset, ...api } as unknown as ApiClient);
}

/**
 * Renders the hook and lets its first load finish; the empty `act` is there to flush pending
 * promises. It returns the result object instead of `current`, because `current` is replaced on
 * each render.
 */
async function editor() {
  const { result } = renderHook(() => useMailboxEditor('a'));
  await act(async () => {});
  return result;
}
/**
 * Advances the fake clock inside `act`, so that the state changes caused by timers are rendered
 * before the next check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

// The fake clock must be in place before the hook is rendered, or its timers would run in real
// time.
beforeEach(() => {
  asked = [];
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

test('an address is looked up once the person stops typing, and fills in the servers and the user name', async () => {
  serve({});
  const now = await editor();
  // Each wait ends 50 ms before the lookup is due. The second address starts the delay again, so
  // the first one isn't looked up although 800 ms pass in total.
  for (const address of ['me@a.ex', 'me@a.example']) {
    act(() => now.current.set({ address }));
    await wait(400);
  }
  expect(asked).toEqual([]);
  await wait(50);
  expect(asked).toEqual(['me@a.example']);
  expect(now.current).toMatchObject({ presetLoading: false, advanced: true });
  expect(now.current.draft).toMatchObject({
    username: 'me@a.example',
    imap_host: 'imap.a.example',
    smtp_port: '587',
    smtp_tls: 'starttls',
  });
});

test('a lookup doesn’t replace servers or a user name that the person has entered', async () => {
  serve({});
  const now = await editor();
  act(() => now.current.set({ address: 'me@a.example', username: 'me', imap_port: '1' }));
  await wait(450);
  act(() => now.current.set({ address: 'me@b.example' }));
  await wait(450);
  // The servers that were found are offered as `preset`, but none of them enters the draft: beside
  // the entered port, even the empty host stays empty.
  expect(now.current.preset?.imap_host).toBe('imap.b.example');
  expect(now.current.draft).toMatchObject({ username: 'me', imap_port: '1', imap_host: '' });
});

test('after a change of provider, the password can’t be sent to the old provider’s servers', async () => {
  let known = true;
  serve({
    // This lookup can be made to fail later, so that no new servers arrive to replace the old
    // ones.
    mailPresets: async (address: string) => {
      if (!known) throw new ApiError(500, '');
      return { ...servers(address.split('@')[1]!), source: 'mx' };
    },
  });
  const now = await editor();
  act(() => now.current.set({ address: 'me@a.example', password: 'secret' }));
  await wait(450);
  // Only the part before the @ changes. The domain is the same, so the servers stay and the form
  // remains valid.
  act(() => now.current.set({ address: 'you@a.example' }));
  expect(now.current.valid).toBe(true);
  known = false;
  act(() => now.current.set({ address: 'you@b.example' }));
  // Checked before the lookup is due: the old hosts must be gone as soon as the domain changes.
  // Empty hosts make the form invalid.
  expect(now.current.valid).toBe(false);
  await wait(450);
  expect(now.current).toMatchObject({ advanced: true, draft: { imap_host: '', smtp_host: '' } });
});

test('a saved mailbox gets the servers of a new provider, and its old ones back with the old provider', async () => {
  serve({ listMailboxes: async () => ({ mailboxes: [stored], legacy: false }) });
  const now = await editor();
  const hosts = () => [now.current.draft.imap_host, now.current.valid];
  act(() => now.current.set({ address: 'me@new.example', password: 'secret' }));
  // The hosts are removed at once and filled in only after the delay.
  expect(hosts()).toEqual(['', false]);
  await wait(450);
  expect(hosts()).toEqual(['imap.new.example', true]);
  act(() => now.current.set({ address: 'me@old.example' }));
  await wait(450);
  expect(hosts()).toEqual(['imap.old.example', true]);
  // Servers that the person has entered stay.
  act(() => now.current.set({ imap_host: 'mail.ours.example' }));
  // The domain changes as it did above, but this time the host was typed and has to survive.
  act(() => now.current.set({ address: 'me@new.example' }));
  await wait(450);
  expect(hosts()).toEqual(['mail.ours.example', true]);
  expect(hasPreset(now.current.draft, now.current.preset!)).toBe(false);
});

test('retrying a creation whose response got lost doesn’t create a second mailbox', async () => {
  const made = { ...stored, id: '2', address: 'new@a.example' };
  // Status 0 stands for a request without a response, after which the mailbox may or may not
  // exist.
  const createMailbox = vi.fn().mockRejectedValue(new ApiError(0, ''));
  const updateMailbox = vi.fn(async () => made);
  let mailboxes: Mailbox[] = [];
  serve({ listMailboxes: async () => ({ mailboxes, legacy: false }), createMailbox, updateMailbox });
  const now = await editor();
  act(() => now.current.set({ address: made.address, password: 'p', imap_host: 'i', smtp_host: 's' }));
  await act(() => expect(now.current.save()).rejects.toThrow());
  // Now the list contains the mailbox, as if the first request had arrived after all. The second
  // save must turn into an update of id 2.
  mailboxes = [made];
  await act(async () => void (await now.current.save()));
  expect(createMailbox).toHaveBeenCalledOnce();
  expect(updateMailbox).toHaveBeenCalledWith('a', '2', expect.objectContaining({ address: made.address }));
});

test('a save keeps changes by others, and only overwrites them after a warning', async () => {
  // What the service has stored. Assigning to it plays the part of somebody else's change, which
  // the editor hasn't loaded yet.
  let now = stored;
  const updateMailbox = vi.fn(async (_agent: string, _id: string, body: MailboxBody) => ({
    ...now,
    ...body,
  }));
  serve({ listMailboxes: async () => ({ mailboxes: [now], legacy: false }), updateMailbox });
  const shown = await editor();
  const save = () => act(async () => void (await shown.current.save()));
  // The editor still holds "send" from its first load. The save must send "draft", because the
  // person changed only the name.
  now = { ...stored, send_mode: 'draft' };
  act(() => shown.current.set({ display_name: 'Nora' }));
  await save();
  expect(updateMailbox.mock.lastCall?.[2]).toMatchObject({ display_name: 'Nora', send_mode: 'draft' });

  // The typed password belongs to the address on screen, not to the one that was stored in the meantime.
  now = { ...now, send_mode: 'send', address: 'new@new.example', ...servers('new.example') };
  act(() => shown.current.set({ password: 'secret' }));
  // Password, address and servers count as one part of the form, so the typed password conflicts
  // with the new address. The expected word is from the German text of the warning.
  await act(() => expect(shown.current.save()).rejects.toThrow('Postfach'));
  expect(updateMailbox).toHaveBeenCalledOnce();
  // Saving again after the warning overwrites the conflicting part, so the address on screen is
  // sent. The send mode wasn't edited and keeps the value that the others have set.
  await save();
  const { address } = stored;
  expect(updateMailbox.mock.lastCall?.[2]).toMatchObject({ address, password: 'secret', send_mode: 'send' });
});

test('the response to a save doesn’t change another mailbox that the person has opened since', async () => {
  const other = { ...stored, id: '2', address: 'two@old.example' };
  let answer = () => {};
  serve({
    listMailboxes: async () => ({ mailboxes: [stored, other], legacy: false }),
    // Keeps the save unanswered until the test calls `answer`.
    updateMailbox: () => new Promise((resolve) => (answer = () => resolve(stored))),
  });
  const now = await editor();
  act(() => now.current.set({ password: 'new' }));
  // Not awaited here, because the other mailbox must be opened while the save is still running.
  const saving = now.current.save();
  await act(async () => now.current.select('2'));
  answer();
  await act(async () => void (await saving));
  expect(now.current).toMatchObject({ selectedId: '2', dirty: false, draft: { address: other.address } });
});

test('after a save whose password the mail server refuses, the provider’s instructions and the servers stay open', async () => {
  // The save itself succeeds. The refusal shows only in the state of the mailbox that is returned.
  const refused = { ...stored, id: '2', address: 'me@a.example', state: 'error' };
  serve({ createMailbox: async () => refused });
  const now = await editor();
  act(() => now.current.set({ address: refused.address, password: 'wrong' }));
  await wait(450);
  await act(async () => void (await now.current.save()));
  // Lets the delay of a lookup pass once more, so that instructions that vanish only later would
  // be noticed too.
  await wait(450);
  expect(now.current).toMatchObject({
    selectedId: '2',
    advanced: true,
    preset: { imap_host: 'imap.a.example' },
  });
});

test('the result of a lookup is removed when the address changes back to the stored one', async () => {
  serve({ listMailboxes: async () => ({ mailboxes: [stored], legacy: false }) });
  const now = await editor();
  act(() => now.current.set({ address: 'me@b.example' }));
  await wait(450);
  expect(now.current.preset).not.toBeNull();
  act(() => now.current.set({ address: stored.address }));
  // There is no wait before this check: the result has to go together with the change of address.
  expect(now.current.preset).toBeNull();
});

test('the result of a connection test is ignored if the form has changed since', async () => {
  let finish = (_test: object) => {};
  serve({
    listMailboxes: async () => ({ mailboxes: [stored], legacy: false }),
    testMailboxById: () =>
      new Promise((resolve) => {
        // Hands out the resolver, so that the test result can arrive after the port was changed.
        finish = resolve;
      }),
  });
  const now = await editor();
  act(() => void now.current.runTest());
  expect(now.current.testing).toBe(true);
  act(() => now.current.set({ smtp_port: '1' }));
  finish({ ok: true });
  await wait(0);
  // The late result must not be shown, but the form must not stay in the testing state either.
  expect(now.current).toMatchObject({ testing: false, test: null });
});

// Each row takes away one endpoint. In the second, the list still loads and is empty, and only the
// creation fails. Both saves must end at `putMailbox`, which takes no mailbox id.
test.each([
  ['list mailboxes', { listMailboxes: missing }],
  ['create mailboxes', { createMailbox: missing }],
])('an agent’s only mailbox can be saved even if the service can’t %s', async (_name, api) => {
  const put = vi.fn(async (_agent: string, body: MailboxBody) => ({ ...stored, ...body, id: '' }));
  serve({ ...api, putMailbox: put });
  const now = await editor();
  act(() => now.current.set({ address: ' New@a.example ', password: ' p ', imap_host: 'i', smtp_host: 's' }));
  expect(now.current).toMatchObject({ dirty: true, valid: true });
  await act(async () => void (await now.current.save()));
  // The address is sent trimmed and in lower case, whereas the password keeps its spaces.
  expect(put.mock.calls[0]![1]).toMatchObject({ address: 'new@a.example', password: ' p ' });
  expect(now.current).toMatchObject({ dirty: false, draft: { password: '' } });
});

test('the form is validated, and its key shows a typed password without containing it', () => {
  const draft = draftFromMailbox(stored);
  const valid = (change: object) => isDraftValid({ ...draft, ...change }, stored);
  const moved = { address: 'new@old.example' };
  // In order: nothing changed, the same address written differently, a new address without and
  // with a password, and a port just above the highest valid one, 65535.
  const verdicts = [
    {},
    { address: 'OLD@old.example ' },
    moved,
    { ...moved, password: 'x' },
    { imap_port: '65536' },
  ];
  expect(verdicts.map(valid)).toEqual([true, true, false, true, false]);
  expect(isDraftValid(MAILBOX_DRAFT_DEFAULTS, null)).toBe(true);
  expect(mailboxPayload(draft)).not.toHaveProperty('password');
  // The key is built from the cleaned-up values, so capitals and outer spaces in the address make
  // no difference to it.
  expect(mailboxDraftKey({ ...draft, address: ' OLD@old.example' })).toBe(mailboxDraftKey(draft));
  const typed = mailboxDraftKey({ ...draft, password: 'secret' });
  expect(typed).not.toBe(mailboxDraftKey(draft));
  expect(typed).not.toContain('secret');
});
