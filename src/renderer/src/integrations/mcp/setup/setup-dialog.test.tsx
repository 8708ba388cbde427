// @vitest-environment happy-dom
import type { BolmBridge, McpLocalState } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError, NO_RESPONSE } from '@/lib/api/api-error';
import type { McpServer } from '@/lib/records/mcp-servers';
import { setLanguage } from '@/lib/texts/translate';
import { setBridge } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { McpServerSetupDialog } from './setup-dialog';
import '@/app/texts';
import '@/ui/texts';

// Unmounts what a test has rendered, so that queries in the next one don't find old elements.
afterEach(cleanup);

// Runs once with a local and once with an online address, since the two use different create
// calls.
test.each(['http://localhost:3845/mcp', 'https://tools.example.com/mcp'])(
  'a server isn’t created twice if the first response got lost: %s',
  async (url) => {
    setLanguage('en');
    const made: McpServer[] = [];
    // Stores the server first and throws afterwards, which imitates a request that succeeded
    // although its response never arrived.
    const make = async (fields: object) => {
      const server = { id: `s${made.length}`, name: 'Haus', module_name: 'mcp:s', state: 'ok', ...fields };
      made.push(server as McpServer);
      throw new ApiError(NO_RESPONSE, 'no connection');
    };
    const local = { enabled: true, online: true, linkId: 'mcp-1', servers: [] as unknown[] } as McpLocalState;
    openWorkspace({
      // Returns the same array that `make` fills, so a second attempt can see the server created
      // by the first.
      listMcpServers: async () => made,
      probeMcpServer: async () => ({ url, auth: 'none', suggested_name: 'Haus' }),
      createMcpServer: () => make({ location: 'remote', url }),
      createLocalMcpServer: () =>
        make({ location: 'local', device: { id: 'mcp-1', name: 'Mac', online: true } }),
      reconnectMcpServer: async () => ({ server: made[0]!, authorize_url: undefined }),
      setLocalMcpTools: async () => made[0]!,
    } as Parameters<typeof openWorkspace>[0]);
    setBridge({
      mcpLocal: {
        get: async () => local,
        prepare: async () => local,
        save: async () => local,
        test: async () => ({ ok: true, tools: [], serverName: 'Haus' }),
        onState: () => () => {},
      },
      onDeepLink: () => () => {},
    } as unknown as BolmBridge);
    const onClose = vi.fn();
    await act(async () => void render(<McpServerSetupDialog onClose={onClose} />));
    fireEvent.change(screen.getByRole('textbox', { name: 'Address' }), { target: { value: url } });
    // The button's label depends on the state: "Test and add" for an untested local server, "Add"
    // after the test, and "Connect" for an online one. It is looked up anew each time because the
    // label can change between the clicks.
    const add = () => screen.findByRole('button', { name: /^(Test and add|Add|Connect)$/ });
    // The button stays disabled until the address has been examined, which happens asynchronously.
    await vi.waitFor(async () => expect((await add()).hasAttribute('disabled')).toBe(false));
    await act(async () => void fireEvent.click(await add()));
    // After the lost response, one server exists and the dialog is still open for another attempt.
    expect([made.length, onClose.mock.calls.length]).toEqual([1, 0]);
    await act(async () => void fireEvent.click(await add()));
    await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
    // The second click has to finish with the existing server. A repeated create call would add a
    // second entry, and would throw again.
    expect(made).toHaveLength(1);
  },
);

test('closing the dialog while a local server is tested reports that it wasn’t saved', async () => {
  setLanguage('en');
  const local = { enabled: true, online: true, linkId: 'mcp-1', servers: [] as unknown[] } as McpLocalState;
  const createLocalMcpServer = vi.fn();
  openWorkspace({ listMcpServers: async () => [], createLocalMcpServer } as Parameters<
    typeof openWorkspace
  >[0]);
  // Receives the `resolve` function of the pending test, so that the test case decides when the
  // result arrives.
  let answer = (_: object) => {};
  setBridge({
    mcpLocal: {
      get: async () => local,
      prepare: async () => local,
      // Stays pending until `answer` is called, which leaves time to close the dialog in between.
      test: () => new Promise((resolve) => (answer = resolve)),
      onState: () => () => {},
    },
  } as unknown as BolmBridge);
  await act(async () => void render(<McpServerSetupDialog onClose={() => {}} />));
  fireEvent.change(screen.getByRole('textbox', { name: 'Address' }), {
    target: { value: 'http://localhost:3845/mcp' },
  });
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Test and add' })));
  // Unmounts the dialog while the test of the server is still running.
  cleanup();
  // The toast host is rendered on its own, because the message has to appear after the dialog has
  // gone.
  render(<ToastHost />);
  // Even a successful result must not save anything now. The person learns this from the alert,
  // and the create call is never made.
  await act(async () => answer({ ok: true, tools: [], serverName: 'Haus' }));
  expect((await screen.findByRole('alert')).textContent).toContain('Not saved');
  expect(createLocalMcpServer).not.toHaveBeenCalled();
});
