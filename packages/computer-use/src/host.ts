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
  /** The signed-in person's id; empty until the service has sent it. */
  getPerson(): string;
  /** Resolves once the signed-in person's id is known. */
  whenPersonKnown(): Promise<void>;
  getBolmWindow(): BrowserWindow | null;
  /** Brings the main window to the front, creating it when there is none. */
  revealBolm(): BrowserWindow;
  /** Brings the main window to the front and sends its page this event once it has loaded. */
  openInMain<C extends keyof Events>(channel: C, ...args: Events[C]): Promise<void>;
  /**
   * Asks for an approval in the main window, when its text is too long for a dialog. Returns null if `signal` ends the
   * question before the person answers.
   */
  askInMain(approval: Omit<LongApproval, 'id'>, signal: AbortSignal): Promise<boolean | null>;
  /** Opens a new window of this kind with its page and bridge script. It can't navigate to another page. */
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
  /** Registers work that the application waits for when it quits. `goodbye` returns undefined if there is none. */
  runAtQuit(goodbye: () => Promise<unknown> | undefined): void;
}
