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
  /** Of the session that it belongs to. */
  token: string;
  org: string | null;
  /** The client asked the service to decide what deserves a notification. */
  notifies: boolean;
  presence: z.output<typeof presence> | null;
  /** The person's computer, when the socket is the one on which agents reach it. */
  device: string | null;
  /** Links of that computer, by what their messages begin with: such as "mcp". */
  readonly links: Set<string>;
}

type LinkListener = (connection: LiveConnection, type: string, data: unknown) => void;

/** The open live sockets and who hears what. */
export class Live {
  readonly connections = new Set<LiveConnection>();
  private readonly listeners = new Map<string, LinkListener>();

  constructor(private readonly world: World) {}

  /** Hears every message whose type begins with `<link>.`; one listener for each. */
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
    // A broken socket closes right after; without a listener the process would end.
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

  /** To everyone who works where the record lives. */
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

  /** A session has ended, and with it all that it kept open. */
  end(token: string) {
    for (const one of this.connections) if (one.token === token) one.socket.close(4001, 'unauthorized');
  }

  /** Hard (null) looks like a lost network; a code is the service's own goodbye. */
  cut(code: number | null) {
    for (const { socket } of this.connections) {
      if (code === null) socket.terminate();
      else socket.close(code);
    }
  }
}
