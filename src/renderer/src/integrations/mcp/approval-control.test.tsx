// @vitest-environment happy-dom

import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { McpServer } from '@/lib/records/mcp-servers';
import { setState, useStore } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { useApproval } from './approval-control';

afterEach(cleanup);

test('a new approval mode is shown even if the response to the change got lost', async () => {
  const server = {
    id: 's',
    name: 'Haus',
    module_name: 'mcp:s',
    state: 'ok',
    approval: 'always',
  } as McpServer;
  openWorkspace({
    listMcpServers: async () => [{ ...server, approval: 'never' }],
    setMcpApproval: async () => {
      throw new Error('offline');
    },
  });
  setState({ mcpServers: [server] });
  const { result } = renderHook(() =>
    useApproval(
      useStore((state) => state.mcpServers![0]!),
      () => {},
    ),
  );
  await act(async () => void (await result.current.change('never')));
  expect(result.current.mode).toBe('never');
});
