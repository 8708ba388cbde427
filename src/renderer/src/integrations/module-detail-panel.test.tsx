// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { module } from '@/modules/testing';
import { openWorkspace } from '@/store/testing/workspace';
import { notifyModulesChanged } from '@/ui/window-events';
import { ModuleDetailPanel } from './module-detail-panel';
import './texts';

afterEach(cleanup);

const connected = module('diary', { status: 'connected', connected: true, source: 'user' });
/**
 * Opens the menu with the keyboard, picks the entry and confirms. The entry and the confirming
 * button appear only after the step before, so both are awaited.
 */
const disconnect = async () => {
  fireEvent.keyDown(screen.getByRole('button', { name: /^More/ }), { key: 'Enter' });
  fireEvent.click(await screen.findByRole('menuitem', { name: /^Disconnect/ }));
  fireEvent.click(await screen.findByRole('button', { name: 'Disconnect' }));
};

test.each([
  ['a retry has worked', disconnect],
  ['the module turns out to be disconnected', async () => notifyModulesChanged()],
])('the error about disconnecting a module disappears once %s', async (_, next) => {
  setLanguage('en');
  const getBolmModule = vi.fn(async () => connected);
  const disconnectModule = vi.fn(async () => module('diary'));
  // Only the first attempt fails. The next one uses the implementation above and returns the
  // disconnected module.
  disconnectModule.mockRejectedValueOnce(new Error('No room'));
  openWorkspace({ getBolmModule, disconnectModule });
  render(<ModuleDetailPanel name="diary" onConnect={() => {}} onSettings={() => {}} />);
  await screen.findByText('diary');
  await disconnect();
  await screen.findByText('No room');
  // Switched only once the error is visible, so the panel has shown a connected module until then.
  // In the second case, the notification makes the panel pick up this record.
  getBolmModule.mockResolvedValue(module('diary'));
  await next();
  await screen.findByText('Not connected');
  // `queryByText` looks just once, so the wait for the new status has to come first.
  expect(screen.queryByText('No room')).toBeNull();
});
