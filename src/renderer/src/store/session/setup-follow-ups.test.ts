// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { onPageEvent } from '@/lib/page-events';
import { message, openWorkspace } from '@/store/testing/workspace';
import { getState } from '../state';
import { followSetup } from './setup-follow-ups';

test('if a dialog is open when a new organisation is ready, the page only reports it', async () => {
  // An open dialog counts as busy, so `follows` returns false and the new organisation is
  // announced instead of opened.
  document.body.innerHTML = '<div role="dialog"></div>';
  const ready = vi.fn();
  const end = onPageEvent('bolm-org-ready', ready);
  const org = { id: 'verein', name: 'Verein', slug: 'verein', role: 'owner' as const };
  openWorkspace({ listOrgs: async () => [org], listAgents: async () => [] });
  const card = (state: string) => {
    const meta = { kind: 'setup_action', type: 'create_org', state, result: { org_id: org.id } };
    return message({ author: { type: 'agent', id: 'zavi' }, meta });
  };
  // The effects come from comparing both versions of the message, so the step has to go from open
  // to done. The follow-ups run on after `followSetup` returns, which is why the test waits.
  followSetup(card('open'), card('done'));
  await vi.waitFor(() => expect(ready).toHaveBeenCalledOnce());
  expect(getState().contextOrgId).toBeNull();
  end();
});
