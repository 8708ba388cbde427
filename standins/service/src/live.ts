import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { ChannelRow, Home } from './world/types';
import type { World } from './world/world';

const presence = z.object({
  channel_id: z.string(),
  thread_root_id: z.string().nullish(),
  main: z.boolean().optional(),
});

const frame = z.object({ type: z.string(), data: z.unknown().optional() });

export interface LiveConnection {
  socket: WebSocket;
  userId: string;
  /** The session token with which the socket was opened. */
  token: string;
  org: string | null;
  /** Whether the client has subscribed to the notifications that the service selects. */
  notifies: boolean;
  presence: z.output<typeof presence> | null;
  /** The id of the person's computer, if agents reach it through this socket. */
  device: string | null;
  /** Features that this client has used, by the prefix of their messages: "mcp" after it has sent an `mcp.result`. */
  readonly links: Set<string>;
}

type LinkListener = (connection: LiveConnection, type: string, data: unknown) => void;

/** Manages the open live sockets, and sends each event to those that may receive it. */
export class Live {
  readonly connections = new Set<LiveConnection>();
  private readonly listeners = new Map<string, LinkListener>();

  constructor(private readonly world: World) {}

  /** Sets the only listener for messages whose type begins with `<link>.`. */
  onLink(link: string, listener: LinkListener) {
    this.listeners.set(link, listener);
  }

  accept(socket: WebSocket, userId: string, org: string | null, token: string) {
    const connection: LiveConnection = {
      socket,
      userId,
      token,
      org,
      notifies: false,
      presence: null,
      device: null,
      links: new Set(),
    };
    this.connections.add(connection);
    socket.on('close', () => this.connections.delete(connection));
    // Without an error listener, a broken socket would end the process. It closes right after the error anyway.
    socket.on('error', () => {});
    socket.on('message', (data) => this.hear(connection, String(data)));
    this.write(connection, 'connected', { user_id: userId });
  }

  private hear(connection: LiveConnection, text: string) {
    let message: z.output<typeof frame>;
    try {
      message = frame.parse(JSON.parse(text));
    } catch {
      return;
    }
    if (message.type === 'ping') this.write(connection, 'pong');
    if (message.type === 'notify.subscribe') {
      connection.notifies = true;
      this.write(connection, 'notify.subscribed');
    }
    const link = message.type.split('.')[0] ?? '';
    const listener = this.listeners.get(link);
    if (listener) {
      connection.links.add(link);
      listener(connection, message.type, message.data);
    }
    if (message.type === 'presence') connection.presence = presence.safeParse(message.data).data ?? null;
  }

  private write(connection: LiveConnection, type: string, data?: unknown) {
    if (connection.socket.readyState !== connection.socket.OPEN) return;
    connection.socket.send(JSON.stringify(data === undefined ? { type } : { type, data }));
  }

  toUser(userId: string, type: string, data: unknown, only: (one: LiveConnection) => boolean = () => true) {
    for (const one of this.connections) if (one.userId === userId && only(one)) this.write(one, type, data);
  }

  toChannel(channel: ChannelRow, type: string, data: unknown | ((userId: string) => unknown)) {
    for (const one of this.connections) {
      if (!this.world.isHome(channel, one.userId, one.org) || !this.world.canSee(one.userId, channel))
        continue;
      this.write(one, type, typeof data === 'function' ? data(one.userId) : data);
    }
  }

  /** Sends an event to everyone who is working in the record's context. */
  toHome(home: Home, type: string, data: unknown) {
    for (const one of this.connections) {
      if (this.world.isHome(home, one.userId, one.org)) this.write(one, type, data);
    }
  }

  toAll(type: string, data: unknown, to: { user?: string; org?: string | null } = {}) {
    for (const one of this.connections) {
      if (to.user !== undefined && one.userId !== to.user) continue;
      if (to.org !== undefined && one.org !== to.org) continue;
      this.write(one, type, data);
    }
  }

  isLooking(userId: string, channelId: string, root: string | null) {
    return [...this.connections].some(
      (one) =>
        one.userId === userId &&
        one.presence?.channel_id === channelId &&
        (root ? one.presence.thread_root_id === root : one.presence.main !== false),
    );
  }

  /** Closes the sockets of a session that has ended. */
  end(token: string) {
    for (const one of this.connections) if (one.token === token) one.socket.close(4001, 'unauthorized');
  }

  /** Closes all live sockets with this code. Null drops the connections, as when the network fails. */
  cut(code: number | null) {
    for (const { socket } of this.connections) {
      if (code === null) socket.terminate();
      else socket.close(code);
    }
  }
}
