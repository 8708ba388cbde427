/*
 * Keeps a WebSocket to an agent's screen open and passes on what arrives: binary data as pictures,
 * JSON text as messages. Each attempt fetches a ticket, builds the address from it and opens a
 * socket; a lost connection leads to the next attempt after a wait. A refusal ends the attempts
 * for good. The constructor starts the first attempt at once, so the owner must call close() to
 * stop the timers and the socket.
 */
import { ApiError } from '@/lib/api/api-error';
import { backOff } from '@/lib/back-off';
import type { ScreenTicket } from '@/lib/records/screen';

const PING_MS = 20_000;
const FIRST_RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 30_000;
const DENIED = 4403;
const FPS = 8;

/**
 * The ticket's address may already have a query, so the separator depends on it.
 */
const screenSocketUrl = (ticketUrl: string, maxWidth: number, fps = FPS): string =>
  `${ticketUrl}${ticketUrl.includes('?') ? '&' : '?'}max_width=${Math.round(maxWidth)}&fps=${fps}`;

interface ScreenLinkEvents {
  onTicket: (ticket: ScreenTicket) => void;
  onMessage: (message: unknown) => void;
  onPicture: (picture: Blob) => void;
  onRetry: () => void;
  /** Called after a final failure, which isn't retried. */
  onGivenUp: (error: string, missing: boolean) => void;
}

/** The connection to an agent's screen. Its address must never be logged: anybody who has it can open the screen. */
export class ScreenLink {
  #socket: WebSocket | null = null;
  /**
   * Counts the attempts since the last hello and sets the length of the next wait.
   */
  #attempt = 0;
  #closed = false;
  #retry: ReturnType<typeof setTimeout> | undefined;
  /**
   * Runs from the start, even between connections, when send() drops the pings.
   */
  #ping = setInterval(() => this.send({ type: 'ping' }), PING_MS);
  #width = 0;

  constructor(
    private readonly getTicket: () => Promise<ScreenTicket>,
    private readonly widthWanted: () => number,
    private readonly events: ScreenLinkEvents,
  ) {
    void this.#connect();
  }

  async #connect(): Promise<void> {
    let ticket: ScreenTicket;
    try {
      ticket = await this.getTicket();
    } catch (failure) {
      // The link may have been closed while the ticket was awaited; then nothing may be reported
      // or retried.
      if (this.#closed) return;
      const missing = failure instanceof ApiError && failure.isMissing;
      // A missing screen and status 409 are final. Other failures, including those that aren't API
      // errors, lead to another attempt.
      if (missing) this.#giveUp('screen_unreachable', true);
      else if (failure instanceof ApiError && failure.status === 409) this.#giveUp(failure.message);
      else this.#again();
      return;
    }
    // Without this check, a socket would be opened after close() had run, and nothing would close
    // it.
    if (this.#closed) return;
    this.events.onTicket(ticket);
    // Remembered so that resized() can tell whether the width has really changed.
    this.#width = this.widthWanted();
    const socket = new WebSocket(screenSocketUrl(ticket.url, this.#width));
    this.#socket = socket;
    socket.binaryType = 'blob';
    socket.onmessage = ({ data }) => this.#closed || this.#hear(data);
    socket.onclose = ({ code }) => {
      // close() also triggers this event, which mustn't start a new attempt.
      if (this.#closed) return;
      this.#socket = null;
      if (code === DENIED) this.#giveUp('not_allowed');
      else this.#again();
    };
  }

  #hear(data: unknown): void {
    if (data instanceof Blob) {
      this.events.onPicture(data);
      return;
    }
    let message: { type?: unknown } | null;
    try {
      message = JSON.parse(String(data));
    } catch {
      // Text that isn't JSON is ignored, and the connection stays open.
      return;
    }
    // Reset by the hello, not by the opening: a socket that opens but closes before its hello
    // still counts as a failed attempt.
    if (message?.type === 'hello') this.#attempt = 0;
    this.events.onMessage(message);
  }

  #again(): void {
    this.events.onRetry();
    // The count is passed before it is raised, so the first failure uses 0.
    const wait = backOff(this.#attempt++, FIRST_RETRY_MS, LONGEST_RETRY_MS);
    this.#retry = setTimeout(() => void this.#connect(), wait);
  }

  #giveUp(error: string, missing = false): void {
    clearInterval(this.#ping);
    this.events.onGivenUp(error, missing);
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  /** Sends a message. Without a connection, it is dropped instead of being sent too late. */
  send = (message: object): void => {
    if (this.isOpen) this.#socket?.send(JSON.stringify(message));
  };

  /** Called when the element that shows the screen was resized. Requests pictures of another width if necessary. */
  resized(): void {
    const width = this.widthWanted();
    // While disconnected, the new width isn't stored, because the next attempt asks for the wanted
    // width anyway.
    if (width === this.#width || !this.isOpen) return;
    this.#width = width;
    this.send({ type: 'view', max_width: width, fps: FPS });
  }

  close(): void {
    // Set first, so that a pending ticket request and the socket's close event find it and do
    // nothing.
    this.#closed = true;
    clearInterval(this.#ping);
    clearTimeout(this.#retry);
    this.#socket?.close(1000);
  }
}
