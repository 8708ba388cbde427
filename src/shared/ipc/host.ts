import type { BrowserWindow, BrowserWindowConstructorOptions, IpcMainEvent } from 'electron';
import type {
  Answer,
  EventsOf,
  MessageArgument,
  MessageChannel,
  RequestArgument,
  RequestChannel,
  WindowKind,
} from './window-kinds';

/** What everything that starts with the application gets of it: the service, the sign-in and the windows. */
export interface Host {
  apiUrl: string;
  wsUrl: string;
  getToken(): string | null;
  getBolmWindow(): BrowserWindow | null;
  /** Brings the main window to the front, creating it when there is none. */
  revealBolm(): BrowserWindow;
  /** Opens another window of that kind, with its page and bridge script; it can't leave its page. */
  openWindow(kind: WindowKind, options: BrowserWindowConstructorOptions): BrowserWindow;
  sendTo: SendTo;
  handle<C extends RequestChannel>(
    channel: C,
    answer: (argument: RequestArgument<C>) => NoInfer<Answer<C>> | Promise<NoInfer<Answer<C>>>,
  ): void;
  listen<C extends MessageChannel>(
    channel: C,
    listener: (argument: MessageArgument<C>, event: IpcMainEvent) => void,
  ): void;
}

/** Tells the pages of one kind, now or never: for states that a page reads itself when it starts. */
export type SendTo = <Kind extends WindowKind, C extends keyof EventsOf<Kind>>(
  kind: Kind,
  channel: C & string,
  ...args: Extract<EventsOf<Kind>[C], unknown[]>
) => void;
