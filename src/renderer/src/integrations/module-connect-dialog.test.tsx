// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { ModuleRecord } from '@/lib/records/modules';
import { setLanguage } from '@/lib/texts/translate';
import { module } from '@/modules/testing';
import { openWorkspace } from '@/store/testing/workspace';
import { ModuleConnectDialog } from './module-connect-dialog';
import '@/app/texts';
import '@/ui/texts';

const saveModuleConfig = vi.fn();
const onClose = vi.fn();
const onChanged = vi.fn();
/**
 * Resolves the dialog's request for the latest record, so that a test decides when the answer
 * arrives.
 */
let answer: (record: ModuleRecord) => void;

/**
 * Nothing is accepted yet, so the notice `v1` is still open. The region is the only part that
 * varies, which makes a later record distinguishable from the one passed in.
 */
const ledger = (region: string) =>
  module('ledger', {
    auth: 'credentials',
    privacy_notice: { available: true, hash: 'v1', accepted: {} },
    fields: [
      { key: 'name', label: 'Name', type: 'text', required: true, value: 'old' },
      { key: 'region', label: 'Region', type: 'text', required: true, value: region },
    ],
  });

beforeEach(async () => {
  setLanguage('en');
  vi.clearAllMocks();
  openWorkspace({
    saveModuleConfig,
    // The promise stays pending until a test calls `answer`. Tests that don't call it work with
    // the record from the props.
    getBolmModule: () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  });
  const props = { module: ledger('eu'), onClose, onChanged };
  await act(async () => void render(<ModuleConnectDialog {...props} />));
});
afterEach(cleanup);

it('keeps typed values when the latest record arrives late', async () => {
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'mine' } });
  await act(async () => answer(ledger('us')));
  const values = ['Name', 'Region'].map((label) => (screen.getByLabelText(label) as HTMLInputElement).value);
  // The typed name survives, while the untouched region moves from `eu` to `us`.
  expect(values).toEqual(['mine', 'us']);
});

it.each([
  ['a failure', () => Promise.reject(new Error('no connection')), 'no connection'],
  [
    'a failed test of what was saved',
    async () => ({ module: ledger('eu'), check: { ok: false, checked_at: '', error: 'wrong key' } }),
    'Connection failed: wrong key',
  ],
])('reports %s even if the dialog has closed in the meantime', async (_, end, text) => {
  // Hides the outer `answer` on purpose of this test: it ends the save request, not the request
  // for the record.
  let answer = () => {};
  // The save hangs until `answer()` is called and then finishes through `end`, either as a
  // rejection or as a saved record with a failed check.
  saveModuleConfig.mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)).then(end));
  await act(async () => void fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Enter' }));
  // Removes the dialog while the save is still pending. Only the toast host is rendered
  // afterwards, so the text found below has to come from a toast.
  cleanup();
  render(<ToastHost />);
  await act(async () => answer());
  expect(await screen.findByText(text)).toBeTruthy();
});

it('accepts the privacy notice when connecting, and stays open until the connection works', async () => {
  const save = async (ok: boolean) => {
    saveModuleConfig.mockResolvedValueOnce({
      module: ledger('eu'),
      check: { ok, checked_at: '', error: '401' },
    });
    await act(async () => void fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Enter' }));
  };
  expect(screen.getByRole('button', { name: 'Accept and connect' })).toBeTruthy();
  await save(false);
  // The third argument is the hash of the notice on display, which is how the acceptance travels
  // with the save.
  expect(saveModuleConfig).toHaveBeenCalledWith('ledger', { name: 'old', region: 'eu' }, 'v1');
  // A failed check still hands the record to the caller, with the failure as its status, while the
  // dialog remains open for another try.
  expect(onChanged).toHaveBeenLastCalledWith(expect.objectContaining({ status: 'error' }));
  expect(screen.getByRole('alert')).toBeTruthy();
  expect(onClose).not.toHaveBeenCalled();
  await save(true);
  expect(onClose).toHaveBeenCalledOnce();
});

it('accepts a new privacy notice with the next attempt after the service has asked for it', async () => {
  // Replaces the dialog from `beforeEach`, because this case needs a record whose notice has no
  // `accepted` field.
  cleanup();
  const record = { ...ledger('eu'), privacy_notice: { available: true, hash: 'v1' } };
  await act(async () => void render(<ModuleConnectDialog module={record} onClose={onClose} />));
  const code = 'module_privacy_required';
  // The refusal carries the new notice in its details. The dialog has to take the hash `v2` from
  // there, since the record only knows `v1`.
  saveModuleConfig.mockRejectedValueOnce(
    new ApiError(
      428,
      'Read the notice',
      '/',
      { code },
      { detail: { code, notice: { hash: 'v2', text: 'T' } } },
    ),
  );
  const save = () => act(async () => void fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Enter' }));
  await save();
  expect(screen.getByRole('alert').textContent).toBe('Read the notice');
  expect(screen.getByRole('button', { name: 'Accept and connect' })).toBeTruthy();
  saveModuleConfig.mockResolvedValueOnce({ module: record, check: { ok: true, checked_at: '' } });
  await save();
  // The first attempt sends no hash and the second sends the one from the refusal. The hash `v1`
  // of the record is sent in neither.
  expect(saveModuleConfig.mock.calls.map(([, , hash]) => hash)).toEqual([undefined, 'v2']);
  expect(onClose).toHaveBeenCalledOnce();
});
