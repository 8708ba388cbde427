/*
 * Tests the pure functions that turn the setup form into what is sent to a server. Most cases
 * paste a configuration with `withAddress`, find its target, and compare the resulting draft or
 * sign-in. The common concern is that keys and headers reach only the server they belong to, and
 * that values which won't be sent are reported by name.
 */
import { detectInput } from '@shared/mcp-address';
import { expect, test } from 'vitest';
import {
  canSignIn,
  draftOf,
  firstForm,
  keepsKey,
  missingHeaders,
  type SetupForm,
  signInOf,
  targetOf,
  withAddress,
} from './form';

const targetFor = (form: SetupForm) => targetOf(form, detectInput(form.address));
/**
 * Starts without a pick, as after typing or pasting into the address field.
 */
const paste = (servers: object) => ({ address: JSON.stringify(servers), pick: null });

test('a pasted key is only sent to the server that it was pasted with', () => {
  const one = { url: 'http://localhost:1/mcp', headers: { 'X-Key': 'secret' } };
  const two = { url: 'http://localhost:2/mcp' };
  const both = withAddress(firstForm(undefined), paste({ one, two }));
  // Two servers and no pick give no target, so no key can be sent yet.
  expect(targetFor(both)).toBeNull();

  const first = withAddress(both, { ...both, pick: 0 });
  expect(first).toMatchObject({ name: 'one', auth: 'header', headerName: 'X-Key', key: 'secret' });
  expect(draftOf(first, targetFor(first)!)).toEqual({
    name: 'one',
    url: one.url,
    headers: { 'X-Key': 'secret' },
  });
  // The second server has no headers. The key still equals the pasted "secret", so it is cleared
  // and the method goes back to `none`. The name "one" was filled in automatically and is dropped
  // too, which leaves the shortened address.
  const second = withAddress(first, { ...first, pick: 1 });
  expect(draftOf(second, targetFor(second)!)).toEqual({ name: 'localhost:2', url: two.url, headers: {} });
  // Values that the person typed themselves stay.
  const typed = withAddress({ ...first, key: 'own', name: 'Mine' }, { address: 'localhost:3', pick: null });
  // "own" differs from the pasted key and "Mine" from the name that was filled in, so neither
  // counts as pasted.
  expect(typed).toMatchObject({ key: 'own', name: 'Mine' });
});

test('pasted headers are all sent, or reported as missing by name', () => {
  const headers = { Authorization: 'Bearer x', 'X-Team': 'blue', 'bad name': 'y' };
  const pasted = (url: string) => withAddress(firstForm(undefined), paste({ a: { url, headers } }));
  const local = pasted('http://localhost:1/mcp');
  // The first header fills the form's own key fields and the second goes to `others`. Both end up
  // in the draft of a local server.
  expect(draftOf(local, targetFor(local)!).headers).toEqual({ Authorization: 'Bearer x', 'X-Team': 'blue' });
  const missing = (form: SetupForm) => missingHeaders(form, targetFor(form)!);
  expect(missing(local)).toEqual(['bad name']);
  const online = pasted('https://example.com/mcp');
  // An online sign-in carries a single header, here `Authorization`.
  expect(missing(online)).toEqual(['X-Team', 'bad name']);
  // The service has found out that the server needs no key.
  expect(missing({ ...online, auth: 'none' })).toEqual(['Authorization', 'X-Team', 'bad name']);
  // The renamed header matches the pasted `X-Team` in all but case. The typed value "red" has to
  // win, without a second entry that holds "blue".
  const renamed = { ...local, headerName: 'x-team', key: 'red' };
  expect(draftOf(renamed, targetFor(local)!).headers).toEqual({ 'x-team': 'red' });
  const next = withAddress(local, { address: 'localhost:2', pick: null });
  expect(draftOf(next, targetFor(next)!).headers).toEqual({});
});

test('a stored key is kept only for its own header', () => {
  // `keptHeader` says that a value for `X-Key` is already stored. The form's `headerName` is still
  // the usual `Authorization`.
  const form: SetupForm = {
    ...firstForm(undefined),
    address: 'localhost:1',
    auth: 'header',
    keptHeader: 'X-Key',
  };
  const headers = (change: Partial<SetupForm>) => draftOf({ ...form, ...change }, targetFor(form)!).headers;
  // Null stands for the stored value, which the form itself never contains. A typed key replaces
  // it and is trimmed.
  expect(headers({ headerName: 'X-Key' })).toEqual({ 'X-Key': null });
  expect(headers({ headerName: 'X-Key', key: ' new ' })).toEqual({ 'X-Key': 'new' });
  // Under another header name the stored value must not be reused, so with an empty key no header
  // is left.
  expect([headers({ headerName: 'Other' }), keepsKey(form)]).toEqual([{}, false]);
});

test('the sign-in to an online server contains only what its method needs', () => {
  // Client ID and key are both filled in, so each method has something that it must leave out. The
  // method of a first form is `none`, which sends nothing.
  const form = { ...firstForm(undefined), clientId: 'id', key: ' k ' };
  expect(signInOf({ ...form, auth: 'header', headerName: ' ' })).toEqual({
    header_name: 'Authorization',
    header_value: 'k',
  });
  expect([signInOf({ ...form, auth: 'oauth' }), signInOf(form)]).toEqual([{ client_id: 'id' }, {}]);
  // With `dcr: false` and `ownClient` set, the client ID is required; the secret stays optional.
  const probe = { url: 'https://example.com', auth: 'oauth' as const, oauth: { dcr: false } };
  const manual = { ...form, auth: 'oauth' as const, ownClient: true };
  expect([canSignIn(manual, probe), canSignIn({ ...manual, clientId: '' }, probe)]).toEqual([true, false]);
});
