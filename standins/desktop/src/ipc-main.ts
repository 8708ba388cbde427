/*
 * Keeps at most one handler for each channel and runs it when a page's request arrives. Results
 * and failures both come back as plain objects, so `answer` doesn't reject when a handler fails.
 */
import { EventEmitter } from 'node:events';
import type { Electron } from './face';

type Handler = (event: Electron.IpcMainInvokeEvent, ...args: never[]) => unknown;

class IpcMain extends EventEmitter {
  #handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    if (this.#handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`);
    }
    this.#handlers.set(channel, handler);
  }

  handleOnce(channel: string, handler: Handler): void {
    this.handle(channel, (event, ...args) => {
      // Removed before the handler runs, so that a second request can't reach it while the first
      // is pending, and the handler may register a successor.
      this.removeHandler(channel);
      return handler(event, ...args);
    });
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel);
  }

  /** Handles a page's request. Errors are returned as text. */
  async answer(
    event: Electron.IpcMainInvokeEvent,
    channel: string,
    args: unknown[],
  ): Promise<{ value: unknown } | { error: string }> {
    const handler = this.#handlers.get(channel);
    if (!handler) return { error: `Error: No handler registered for '${channel}'` };
    try {
      // Without await, a rejected promise would escape the catch below.
      return { value: await handler(event, ...(args as never[])) };
    } catch (error) {
      console.error(`Error occurred in handler for '${channel}':`, error);
      return { error: String(error) };
    }
  }
}

export const ipcMain = new IpcMain();
