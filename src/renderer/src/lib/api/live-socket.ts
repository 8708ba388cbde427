import { Listeners } from 'bolm-ui/listeners';
import { backOff } from '@/lib/back-off';
import { fireOrgForbidden } from './org-forbidden';

export type ConnState = 'connecting' | 'live' | 'offline';

/** The signed-in client whose socket it is. */
interface SocketOwner {
  readonly wsBase: string;
  readonly token: string;
  readonly network: { createSocket: (url: string) => WebSocket };
  /** The open live socket. */
  live: WebSocket | null;
  readonly lineBack: { tell: () => void };
  contextHeaderValue: () => string | undefined;
}

/** The message form of the live socket, both ways. */
export interface LiveEvent {
  type: string;
  data?: unknown;
}

interface ConnectHooks {
  /** False forbids a further attempt. */
  retry?: () => boolean;
  /** Told of every close, before the state turns offline. */
  closed?: (code: number, reason: string) => void;
}

export type ConnectHandlers = [
  onEvent: (event: LiveEvent) => void,
  onState: (state: ConnState) => void,
  /** What to tell the service: `first` right after the socket opened, then after every ping. */
  greeting: (first: boolean) => LiveEvent[],
  hooks?: ConnectHooks,
];

const PING_MS = 25_000;
const FIRST_RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 30_000;
/** Without an answer for so long, an attempt is given up: the system itself would wait for minutes. */
const ANSWER_MS = 15_000;
/** Open for so long, a socket has proven itself, even if the service had nothing to say. */
const STEADY_MS = 10_000;
/** The service refuses the organisation that the socket was opened for. */
const ORG_FORBIDDEN = 4403;
/** `WebSocket.OPEN`, without needing the class. */
export const SOCKET_OPEN = 1;

export function connectLive(
  client: SocketOwner,
  ...[onEvent, onState, greeting, hooks = {}]: ConnectHandlers
): () => void {
  let socket: WebSocket | null = null;
  let stopped = false;
  let attempts = 0;
  let broken = false;
  let ping: ReturnType<typeof setInterval> | undefined;
  let retry: ReturnType<typeof setTimeout> | undefined;
  /** Waits for the answer, then for the proof. */
  let trial: ReturnType<typeof setTimeout> | undefined;

  /** Only now is the service back: one that opens sockets and closes them at once is asked ever more rarely. */
  const proven = () => {
    attempts = 0;
    clearTimeout(trial);
  };

  const greet = (opened: WebSocket, first: boolean) => {
    try {
      for (const event of greeting(first)) opened.send(JSON.stringify(event));
    } catch {
      // The socket is going down; its close tells the rest.
    }
  };

  const open = () => {
    if (stopped || hooks.retry?.() === false) return;
    onState('connecting');
    let opening: WebSocket;
    try {
      opening = client.network.createSocket(addressOf(client));
    } catch {
      lost(null, 1006, '');
      return;
    }
    socket = opening;
    trial = setTimeout(() => abandon(opening), ANSWER_MS);
    let heard = true;
    opening.onopen = () => {
      clearTimeout(trial);
      trial = setTimeout(proven, STEADY_MS);
      client.live = opening;
      if (broken) client.lineBack.tell();
      broken = false;
      greet(opening, true);
      onState('live');
      if (stopped) return;
      ping = setInterval(() => {
        if (opening.readyState !== SOCKET_OPEN) return;
        if (!heard) return abandon(opening);
        heard = false;
        opening.send(JSON.stringify({ type: 'ping' }));
        greet(opening, false);
      }, PING_MS);
    };
    opening.onmessage = ({ data }) => {
      heard = true;
      proven();
      receive(data, onEvent);
    };
    opening.onerror = () => opening.close();
    opening.onclose = ({ code, reason }) => lost(opening, code, reason);
  };

  /**
   * Every ping is answered. After a sleep, or in another network, a dead socket can look open for many minutes, and
   * closing it waits for the other side once more.
   */
  const abandon = (dead: WebSocket) => {
    dead.onmessage = null;
    dead.onclose = null;
    dead.close();
    lost(dead, 1006, '');
  };

  const lost = (closed: WebSocket | null, code: number, reason: string) => {
    clearInterval(ping);
    clearTimeout(trial);
    if (closed && client.live === closed) client.live = null;
    socket = null;
    broken = true;
    if (stopped) return;
    hooks.closed?.(code, reason);
    onState('offline');
    if (code === ORG_FORBIDDEN) {
      fireOrgForbidden();
      return;
    }
    // Whoever was told may have ended the connection.
    if (stopped || hooks.retry?.() === false) return;
    const delay = backOff(attempts, FIRST_RETRY_MS, LONGEST_RETRY_MS);
    attempts += 1;
    const again = () => {
      clearTimeout(retry);
      setReconnectCountdown(null);
      open();
    };
    retry = setTimeout(again, delay);
    setReconnectCountdown(Date.now() + delay, again);
  };

  const forgetRenewal = renewals.subscribe(() => {
    if (socket) abandon(socket);
    // After the loss has been drawn: without one, nothing tells the person of an attempt that takes long.
    setTimeout(reconnectNow);
  });
  open();
  return () => {
    stopped = true;
    forgetRenewal();
    setReconnectCountdown(null);
    clearInterval(ping);
    clearTimeout(retry);
    clearTimeout(trial);
    if (socket && client.live === socket) client.live = null;
    socket?.close();
  };
}

function addressOf(client: SocketOwner): string {
  const context = client.contextHeaderValue();
  const org = context === undefined ? '' : `&org=${encodeURIComponent(context)}`;
  return `${client.wsBase}/ws/bolm?token=${encodeURIComponent(client.token)}${org}`;
}

/** One bad frame must not cost the connection. */
function receive(text: unknown, onEvent: (event: LiveEvent) => void): void {
  let event: Partial<LiveEvent> | null;
  try {
    event = JSON.parse(String(text));
  } catch {
    return;
  }
  if (typeof event?.type !== 'string' || event.type === 'pong') return;
  try {
    onEvent(event as LiveEvent);
  } catch (error) {
    console.error(`[bolm] live event ${event.type}`, error);
  }
}

const renewals = new Listeners('renewal');

/** Back from a sleep, the connection may be dead without a word. Whether it is, would only show at the second ping. */
export const renewConnection = () => renewals.tell();

// The page's one reconnect countdown.

let reconnectAt: number | null = null;
let retryNow: (() => void) | null = null;
const listeners = new Listeners<[time: number | null]>('reconnect');

function setReconnectCountdown(time: number | null, action: (() => void) | null = null): void {
  reconnectAt = time;
  retryNow = time === null ? null : action;
  listeners.tell(time);
}

/** When the next attempt begins, in ms since the epoch. */
export const getReconnectAt = () => reconnectAt;

export const subscribeReconnect = listeners.subscribe;

/** False when no attempt is waiting. */
export function reconnectNow(): boolean {
  const action = retryNow;
  retryNow = null;
  action?.();
  return action !== null;
}
