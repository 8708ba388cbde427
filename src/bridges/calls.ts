import type { Unsubscribe } from '@shared/bolm-bridge';
import type {
  Answer,
  EventArguments,
  EventChannel,
  MessageArgument,
  MessageChannel,
  RequestArgument,
  RequestChannel,
} from '@shared/ipc/window-kinds';
import { type IpcRendererEvent, ipcRenderer } from 'electron';
import { BufferedEvents } from './buffered-events';

/** Helpers for all bridge scripts. They import only types from the contracts, so that no schemas are bundled. */

export const ask =
  <C extends RequestChannel>(channel: C) =>
  async (argument: RequestArgument<C>): Promise<Answer<C>> => {
    try {
      return await ipcRenderer.invoke(channel, argument);
    } catch (error) {
      // Electron puts the channel's name in front of the handler's message, which may be shown to the person.
      const message = error instanceof Error ? error.message : String(error);
      throw new Error(message.replace(/^Error invoking remote method '[^']*': (?:\w*Error: )?/, ''));
    }
  };

export const tell =
  <C extends MessageChannel>(channel: C) =>
  (argument: MessageArgument<C>): void =>
    ipcRenderer.send(channel, argument);

type Listener<C extends EventChannel> = (...args: EventArguments<C>) => void;

export function subscribe<C extends EventChannel>(channel: C): (callback: Listener<C>) => Unsubscribe;
export function subscribe<C extends EventChannel, Callback>(
  channel: C,
  adapt: (callback: Callback) => Listener<C>,
): (callback: Callback) => Unsubscribe;
export function subscribe<C extends EventChannel>(
  channel: C,
  adapt = (callback: Listener<C>): Listener<C> => callback,
) {
  return (callback: Listener<C>): Unsubscribe => {
    const listener = adapt(callback);
    const onMessage = (_event: IpcRendererEvent, ...args: unknown[]) =>
      listener(...(args as EventArguments<C>));
    ipcRenderer.on(channel, onMessage);
    return () => void ipcRenderer.removeListener(channel, onMessage);
  };
}

/** Listens before the page runs, and keeps events until the page subscribes. */
export function subscribeBuffered<Item extends readonly unknown[]>(
  channel: EventChannel,
  clean: (...args: unknown[]) => Item,
): (callback: (...item: Item) => void) => Unsubscribe {
  const line = new BufferedEvents<Item>();
  ipcRenderer.on(channel, (_event, ...args) => line.push(clean(...args)));
  return (callback) => line.subscribe(callback);
}
