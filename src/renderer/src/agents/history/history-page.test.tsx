// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { lazy, Suspense } from 'react';
import { afterEach, expect, test } from 'vitest';
import type { ActivityItem } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent } from '@/lib/records/agents';
import { loadActivity } from '@/store/agents/activity';
import { getState, setApi } from '@/store/state';
import { at } from '@/store/testing/service';
import { agent, message, openWorkspace } from '@/store/testing/workspace';
import { AgentHistoryPage } from './history-page';
import { rememberHistoryPlace } from './history-place';

// The API client is global to the store, so it is reset here; otherwise the fake of one test would
// still answer in the next.
afterEach(() => {
  cleanup();
  setApi(undefined);
});

test('returning from the steps of an older run shows this run again, with the focus on its button', async () => {
  const run = (title: string, day: number): ActivityItem => ({
    run_id: title,
    agent_id: 'nora',
    status: 'completed',
    started_at: new Date(2026, 0, day).toISOString(),
    trigger: { title },
  });
  // Newest first: day 60 counts on from January to 1 March, and the last of the 30 runs falls on
  // 31 January. 'First order' on 1 January is older than all of them.
  const newest = Array.from({ length: 30 }, (_, i) => run(`Order ${i}`, 60 - i));
  // Only a request with `before` gets the older run. A plain reload returns just the newest 30, so
  // the test fails if the page replaces the loaded list on return.
  const listActivity: ApiClient['listActivity'] = async (_agent, options) =>
    options?.before ? [run('First order', 1)] : newest;
  setApi({ listActivity } as ApiClient);
  await loadActivity('nora');
  await loadActivity('nora', true);
  // Has to come before the render, because the page reads the remembered place only when it is
  // mounted.
  rememberHistoryPlace({ agentId: 'nora', filter: null, search: '', runId: 'First order' });
  // A lazy component beside the page makes React render the page twice.
  const Late = lazy(async () => ({ default: () => null }));
  await act(async () =>
    render(
      <Suspense>
        <AgentHistoryPage agent={{ id: 'nora', name: 'Nora' } as Agent} />
        <Late />
      </Suspense>,
    ),
  );
  expect(screen.getByText('First order')).toBeTruthy();
  // The label of the button that opens the steps. It exists only in the opened run, so this also
  // proves that the run was opened again.
  expect(document.activeElement?.textContent).toBe('Schritte ansehen');
});

test('an answer that was posted in a thread is shown there', async () => {
  const root = message();
  const reply = message({ thread_root_id: root.id });
  const posted = [{ channel_id: 'general', message_id: reply.id, thread_root_id: root.id }];
  // The channel's list holds only the root, so the reply has to be reached through its thread.
  openWorkspace(
    {
      listActivity: async () => [
        { run_id: 'r', status: 'completed', started_at: at(1), trigger: { title: 'Order' }, posted },
      ],
      listMessages: async () => [root, reply],
    },
    { lists: { general: { items: [root], loading: false, hasMore: false, error: null } } },
  );
  render(<AgentHistoryPage agent={agent('nora')} />);
  fireEvent.click(await screen.findByText('Order'));
  fireEvent.click(screen.getByText('Gepostet in #general'));
  await waitFor(() => expect(getState().focusReply).toMatchObject({ messageId: reply.id }));
});
