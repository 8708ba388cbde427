import {
  type Answer,
  type MessageArgument,
  type MessageChannel,
  type RequestArgument,
  type RequestChannel,
  windowKinds,
} from '@shared/ipc/window-kinds';
import { type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron';
import type { z } from 'zod';
import { senderOf } from './windows';

/** All messages from pages arrive here: no other file adds handlers to Electron's `ipcMain`. */

export function handle<C extends RequestChannel>(
  channel: C,
  answer: (
    argument: RequestArgument<C>,
    event: IpcMainInvokeEvent,
  ) => Answer<NoInfer<C>> | Promise<Answer<NoInfer<C>>>,
): void {
  ipcMain.handle(channel, async (event, sent: unknown) => {
    const schema = schemaFor(event, 'requests', channel);
    if (!schema) throw new Error('not allowed');
    const parsed = schema.safeParse(sent);
    if (!parsed.success) throw new Error(parsed.error.issues[0]?.message ?? 'bad argument');
    return answer(parsed.data as RequestArgument<C>, event);
  });
}

type Listener<C extends MessageChannel> = (argument: MessageArgument<C>, event: IpcMainEvent) => void;

/** Adds a listener for messages on an IPC channel, which can have several listeners. */
export function listen<C extends MessageChannel>(channel: C, listener: Listener<C>): void {
  ipcMain.on(channel, (event, sent: unknown) => {
    const parsed = schemaFor(event, 'messages', channel)?.safeParse(sent);
    if (parsed?.success) listener(parsed.data as MessageArgument<C>, event);
  });
}

/** Takes a listener for every message of a page, so that the compiler reports a missing one. */
export function listenToAll<C extends MessageChannel>(listeners: { [K in C]: Listener<K> }): void {
  for (const channel in listeners) listen(channel, listeners[channel]);
}

/** Returns the schema for arguments on an IPC channel; undefined if the sender's kind of window may not use it. */
function schemaFor(
  event: IpcMainEvent | IpcMainInvokeEvent,
  part: 'requests' | 'messages',
  channel: string,
): z.ZodType | undefined {
  const kind = senderOf(event);
  const contract: Record<string, { schema: z.ZodType }> = kind ? windowKinds[kind][part] : {};
  return contract[channel]?.schema;
}
