import {
  type Answer,
  type MessageArgument,
  type MessageChannel,
  messages,
  type RequestArgument,
  type RequestChannel,
  requests,
} from '@shared/ipc/contract';
import { type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron';
import { senderOf } from './sender';

/** The one way in for pages that carry the bridge: nothing else registers with the host's own messages. */

export function handle<C extends RequestChannel>(
  channel: C,
  answer: (
    argument: RequestArgument<C>,
    event: IpcMainInvokeEvent,
  ) => Answer<NoInfer<C>> | Promise<Answer<NoInfer<C>>>,
): void {
  ipcMain.handle(channel, async (event, sent: unknown) => {
    if (!senderOf(event)) throw new Error('not allowed');
    const parsed = requests[channel].schema.safeParse(sent);
    if (!parsed.success) throw new Error(parsed.error.issues[0]?.message ?? 'bad argument');
    return answer(parsed.data as RequestArgument<C>, event);
  });
}

/** Several listeners may share a channel. */
export function listen<C extends MessageChannel>(
  channel: C,
  listener: (argument: MessageArgument<C>, event: IpcMainEvent) => void,
): void {
  const { schema, mainOnly } = messages[channel];
  ipcMain.on(channel, (event, sent: unknown) => {
    const sender = senderOf(event);
    if (!sender || (mainOnly && sender !== 'main')) return;
    const parsed = schema.safeParse(sent);
    if (parsed.success) listener(parsed.data as MessageArgument<C>, event);
  });
}
