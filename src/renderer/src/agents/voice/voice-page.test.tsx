// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent } from '@/lib/records/agents';
import { setApi } from '@/store/state';
import { type AgentColumnContext, ColumnContext } from '../column/column-context';
import { AgentVoicePage } from './voice-page';

afterEach(() => {
  cleanup();
  setApi(undefined);
});

test('the voices are shown even if the language failed to load, and the default voice can be chosen', async () => {
  // The settings fail on the first request only, so the first page opens without a language and
  // the second one gets empty settings.
  setApi({
    getUserSettings: vi.fn(async () => ({})).mockRejectedValueOnce(new Error('busy')),
    getVoiceCatalog: async () => ({ voices: [{ id: 'alma', name: 'Alma' }], languages: [] }),
    // Never settles, so no audio plays a part in this test.
    speak: () => new Promise(() => {}),
  } as unknown as ApiClient);
  const patch = vi.fn();
  // The agent has no voice of its own; `alma` is only what it uses by default.
  const agent = { id: 'ada', name: 'Ada', voice: null, voice_effective: 'alma' } as Agent;
  const open = () =>
    render(
      <ColumnContext value={{ detail: null, patch } as unknown as AgentColumnContext}>
        <AgentVoicePage agent={agent} />
      </ColumnContext>,
    );
  const first = open();
  await screen.findByRole('radio');
  first.unmount();
  open();
  fireEvent.click(await screen.findByRole('radio', { name: 'Alma', checked: true }));
  // The default was already shown as checked, yet choosing it is saved, because the agent's own
  // voice changes from null to `alma`.
  expect(patch).toHaveBeenCalledWith({ voice: 'alma' }, expect.any(String), { voice: null });
});
