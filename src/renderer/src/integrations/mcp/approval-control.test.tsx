// @vitest-environment happy-dom

import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { McpApproval, McpServer } from '@/lib/records/mcp-servers';
import { counters, getApi, getState, setState, useStore } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { useApproval } from './approval-control';

afterEach(cleanup);

const server = {
  id: 's',
  name: 'Haus',
  module_name: 'mcp:s',
  state: 'ok',
  approval: 'always',
} as McpServer;

// In the first row, the mode is stored but its answer never arrives, so the person sees an error.
// In the second, 'never' is refused while 'risky' already waits, so no error remains and 'risky'
// is shown.
test.each<[string, McpApproval[], ApiError, McpApproval, boolean]>([
  ['its response got lost', ['never'], new ApiError(0, 'offline'), 'never', true],
  ['the choice before it was refused', ['never', 'risky'], new ApiError(422, 'No'), 'risky', false],
])(
  'the latest approval mode is saved and shown even if %s',
  async (_why, choices, failure, shown, isTold) => {
    let stored = server;
    const setMcpApproval = vi.fn(async (_id: string, approval: McpApproval) => {
      // The mock has already recorded the running call, so the first call sees a length of 1.
      const isFirst = setMcpApproval.mock.calls.length === 1;
      // Only a refusal leaves the stored server as it was. After a lost response the new mode is
      // stored all the same, and the store can learn of it only through `listMcpServers`.
      if (!isFirst || !failure.refused) stored = { ...server, approval };
      if (isFirst) throw failure;
      return stored;
    });
    openWorkspace({ setMcpApproval, listMcpServers: async () => [stored] });
    setState({ mcpServers: [server] });
    const onError = vi.fn();
    const { result } = renderHook(() =>
      useApproval(
        useStore((state) => state.mcpServers![0]!),
        onError,
      ),
    );
    // Both choices start in the same tick, so the second finds the first one still being saved.
    await act(async () => void (await Promise.all(choices.map(result.current.change))));
    expect([result.current.mode, onError.mock.lastCall![0] !== '']).toEqual([shown, isTold]);
  },
);

test('a choice that waits for another one is sent to its own organisation, and not shown in the next', async () => {
  const answers: (() => void)[] = [];
  const orgs: unknown[] = [];
  openWorkspace({
    bolmOrg: 'one',
    setMcpApproval: (_id: string, approval: McpApproval, org?: string | null) => {
      orgs.push(org);
      return new Promise<McpServer>((done) => answers.push(() => done({ ...server, approval })));
    },
  });
  setState({ mcpServers: [server] });
  // Passes the fixed `server`, because the list in the store is emptied below.
  const { result } = renderHook(() => useApproval(server, () => {}));
  await act(async () => void result.current.change('never'));
  await act(async () => void result.current.change('risky'));
  // Switches the organisation while 'never' is being saved and 'risky' still waits.
  getApi()!.bolmOrg = 'two';
  setState({ mcpServers: [] });
  counters.loadGeneration += 1;
  // The hook sends 'risky' only after this answer, so `answers[1]` doesn't exist earlier.
  await act(async () => answers[0]!());
  await act(async () => answers[1]!());
  expect([orgs, getState().mcpServers]).toEqual([['one', 'one'], []]);
});
