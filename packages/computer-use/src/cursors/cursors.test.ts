/*
 * Sends an agent's steps and the page's ready message through a fake host, and reads from the last
 * state sent to the window whose pointers are shown.
 */
import type { CursorState } from '@shared/ipc/kinds/cursors';
import type { BrowserWindow } from 'electron';
import { expect, test, vi } from 'vitest';
import { cursorsAct, registerCursorsIPC } from '../cursors';
import { withoutHints } from '../screen-ui/around';
import { provideDependencies } from '../testing/dependencies';
import { HostWindow } from '../testing/host-window';
import { actingAgent } from './acting';

test('pointers are hidden while the person is asked something, and return with the next step', async () => {
  const window = new HostWindow();
  const drawn = vi.fn<(kind: string, window: unknown, channel: string, state: CursorState) => void>();
  let ready = (_nothing: undefined, _event: object) => {};
  provideDependencies({
    host: {
      openWindow: () => window as unknown as BrowserWindow,
      sendTo() {},
      sendToWindow: drawn,
      // Keeps the listener, so that the test can report the page as ready itself.
      listen: (_channel: string, listener: typeof ready) => {
        ready = listener;
      },
    } as never,
  });
  registerCursorsIPC();
  // Without an agent in this context, `cursorsAct` would show nothing.
  const click = () => actingAgent.run({ id: 'nora' }, () => cursorsAct('click', { x: 5, y: 5 }));
  const shown = () => drawn.mock.lastCall?.[3].cursors.map(({ id }) => id);
  click();
  ready(undefined, { sender: window.webContents });
  await vi.waitFor(() => expect(shown()).toEqual(['nora']));
  await withoutHints(async () => expect(shown()).toEqual([]));
  click();
  // The page is ready by now, so the step must be drawn at once, without waiting.
  expect(shown()).toEqual(['nora']);
  window.destroy();
});
