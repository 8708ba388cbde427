import type { LongApproval } from '@shared/bolm-bridge';
import type { Events } from '@shared/ipc/events';
import type { SendTo, SendToWindow } from '@shared/ipc/send-to';
import type {
  Answer,
  MessageArgument,
  MessageChannel,
  RequestArgument,
  RequestChannel,
  WindowKind,
} from '@shared/ipc/window-kinds';
import type { BrowserWindow, BrowserWindowConstructorOptions, IpcMainEvent } from 'electron';

/** The application around this package: the service, the sign-in, the windows and their messages. */
export interface Host {
  apiUrl: string;
  wsUrl: string;
  getToken(): string | null;
  /** The id of whoever is signed in; empty until the service has said so. */
  getPerson(): string;
  /** Done once that is known. */
  personKnown(): Promise<void>;
  getBolmWindow(): BrowserWindow | null;
  /** Brings the main window to the front, creating it when there is none. */
  revealBolm(): BrowserWindow;
  /** Brings the main window to the front and tells its page, once that has loaded. */
  openInMain<C extends keyof Events>(channel: C, ...args: Events[C]): Promise<void>;
  /**
   * Shows in the main window what has to be read before it can be allowed; null when nobody has answered by the time
   * that `signal` ends it.
   */
  askInMain(approval: Omit<LongApproval, 'id'>, signal: AbortSignal): Promise<boolean | null>;
  /** Opens another window of that kind, with its page and bridge script; it can't leave its page. */
  openWindow(kind: WindowKind, options: BrowserWindowConstructorOptions): BrowserWindow;
  sendTo: SendTo;
  sendToWindow: SendToWindow;
  handle<C extends RequestChannel>(
    channel: C,
    answer: (argument: RequestArgument<C>) => NoInfer<Answer<C>> | Promise<NoInfer<Answer<C>>>,
  ): void;
  listen<C extends MessageChannel>(
    channel: C,
    listener: (argument: MessageArgument<C>, event: IpcMainEvent) => void,
  ): void;
  /** The application quits only when this is done; undefined when there is nothing to do. */
  sayAtQuit(goodbye: () => Promise<unknown> | undefined): void;
}
