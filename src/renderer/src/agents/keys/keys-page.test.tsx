// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import { emitPageEvent } from '@/lib/page-events';
import type { Agent } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { openAgentPage } from '@/store/panels';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from '../column/agent-column-host';
// Import the lazy page in advance, so that the column shows it sooner.
import './keys-page';

// Unmounts the column and its open dialog, so that they don't remain in the document.
afterEach(cleanup);

test('a key that can’t be reloaded stays, and so does the dialog that is open for it', async () => {
  setLanguage('en');
  const agent = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };
  const ssh_key = {
    public_key: 'ssh-ed25519 AAAA',
    fingerprint: 'SHA256:x',
    created_at: '',
    registrations: [],
  };
  // Reassigned further down. The client below calls it through an arrow function, so the new
  // version takes effect although the client was set before.
  let getSshKey = async () => ({ ssh_key, providers: { github: { connected: true } } });
  setApi({
    getAgent: async () => agent,
    getSshKey: () => getSshKey(),
    listSshRepos: async () => [],
  } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, agents: [agent as Agent] });
  openAgentPage('nora', 'keys');
  render(<AgentColumnHost />);
  // This button exists because `github` is connected in the answer above. It opens the dialog for
  // registering the key.
  fireEvent.click(await screen.findByRole('button', { name: /GitHub/ }));
  expect(screen.getByRole('dialog')).toBeTruthy();
  // A 502 is a passing failure and doesn't mean that keys are unsupported, so the page has no
  // reason to give up the key it already has.
  getSshKey = async () => {
    throw new ApiError(502, 'Bad gateway');
  };
  await act(async () => emitPageEvent('bolm-ssh-key'));
  // The dialog lives inside the view of the key, which is rendered only while a key is known. If
  // the failed load cleared the key, the dialog and everything entered in it would be gone.
  expect(screen.getByRole('dialog')).toBeTruthy();
});
