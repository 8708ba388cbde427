import { Listeners } from 'bolm-ui/listeners';
import { backOff } from '@/lib/back-off';
import { fireOrgForbidden } from './org-forbidden';

export type ConnState = 'connecting' | 'live' | 'offline';

/** The signed-in client to which the socket belongs. */
interface SocketOwner {
  readonly wsBase: string;
  readonly token: string;
  readonly network: { createSocket: (url: string) => WebSocket };
  /** The open live socket. */
  live: WebSocket | null;
  readonly reconnected: { notify: () => void };
  contextHeaderValue: () => string | undefined;
}

/** The format of messages on the live socket, in both directions. */
export interface LiveEvent {
  type: string;
  data?: unknown;
}

interface ConnectHooks {
  /** Returns false to prevent further attempts to connect. */
  retry?: () => boolean;
  /** Called on every disconnect, before the state changes to offline. */
  closed?: (code: number, reason: string) => void;
}

export type ConnectHandlers = [
  onEvent: (event: LiveEvent) => void,
  onState: (state: ConnState) => void,
  /** Returns the events to send. Called with `first` when the socket opens, then after every ping. */
  greeting: (first: boolean) => LiveEvent[],
  hooks?: ConnectHooks,
];

const PING_MS = 25_000;
const FIRST_RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 30_000;
/** How long an attempt to connect may take. The system itself would wait for minutes. */
const ANSWER_MS = 15_000;
/** How long a socket must stay open to count as stable. A message proves nothing: the service greets every socket. */
const STEADY_MS = 10_000;
/** The close code if the person has no access to the organisation of the socket. */
const ORG_FORBIDDEN = 4403;
/** The value of `WebSocket.OPEN`, for code that has no access to the class. */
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
  /** First the time limit for opening the socket, then the wait until it counts as stable. */
  let trial: ReturnType<typeof setTimeout> | undefined;

  const greet = (opened: WebSocket, first: boolean) => {
    try {
      for (const event of greeting(first)) opened.send(JSON.stringify(event));
    } catch {
      // The socket is closing. The close event handles the rest.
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
      // Resets the delay only now: it must keep growing if the service soon closes each socket.
      trial = setTimeout(() => {
        attempts = 0;
      }, STEADY_MS);
      client.live = opening;
      if (broken) client.reconnected.notify();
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
      receive(data, onEvent);
    };
    opening.onerror = () => opening.close();
    opening.onclose = ({ code, reason }) => lost(opening, code, reason);
  };

  /**
   * Gives up a socket that doesn't respond. After a sleep or a change of network, a dead socket can look open for many
   * minutes, and its close event would also wait for the other side.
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
    // The callbacks may have ended the connection.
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
    // Delayed, so that the page first shows the disconnect. Otherwise, the person wouldn't notice a slow reconnect.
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

/** Passes on an event. An invalid message or a failing listener must not break the connection. */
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

/** Reconnects after a sleep. The connection may be dead, which would otherwise only be noticed at the second ping. */
export const renewConnection = () => renewals.notify();

// The countdown to the next attempt to reconnect, of which the page has only one.

let reconnectAt: number | null = null;
let retryNow: (() => void) | null = null;
const listeners = new Listeners<[time: number | null]>('reconnect');

function setReconnectCountdown(time: number | null, action: (() => void) | null = null): void {
  reconnectAt = time;
  retryNow = time === null ? null : action;
  listeners.notify(time);
}

/** Returns the time of the next attempt, in ms since the epoch, or null if there is none. */
export const getReconnectAt = () => reconnectAt;

export const subscribeReconnect = listeners.subscribe;

/** Starts the next attempt immediately. Returns false if there is none. */
export function reconnectNow(): boolean {
  const action = retryNow;
  retryNow = null;
  action?.();
  return action !== null;
}
