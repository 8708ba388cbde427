/*
 * Simulates the desktops of agents for viewers connected by WebSocket. A client gets a ticket from
 * Screens, and accept trades it for a place among the viewers of one AgentScreen. From then on,
 * hear applies the viewer's messages, and state goes out as JSON while pictures go out as PNG
 * data. All viewers of a screen share its look and its controller, but each has its own picture
 * width.
 */
import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { World } from '../world/world';
import { type ScreenLook, screenPicture } from './picture';

/**
 * Unknown fields are kept, so `heard` holds messages with everything the client sent.
 */
const message = z.looseObject({
  type: z.string(),
  action: z.string().optional(),
  x: z.number().optional(),
  y: z.number().optional(),
  text: z.string().optional(),
  keys: z.string().optional(),
  max_width: z.number().optional(),
});
type ScreenMessage = z.output<typeof message>;

interface Viewer {
  socket: WebSocket;
  userId: string;
  width: number;
}

const MEMORY_LIMIT_MB = 4096;

/** An agent's own screen. It sends pictures of itself to its viewers, and records their messages for tests. */
class AgentScreen {
  running = true;
  controller: string | null = null;
  readonly heard: ScreenMessage[] = [];
  readonly viewers = new Set<Viewer>();
  private readonly look: ScreenLook = {
    width: 1440,
    height: 900,
    pointer: { x: 620, y: 452, down: false },
    written: 14,
  };

  constructor(readonly ownerId: string) {}

  get size() {
    return { width: this.look.width, height: this.look.height };
  }

  tell(type: string, data: object = {}) {
    for (const { socket } of this.viewers) socket.send(JSON.stringify({ type, ...data }));
  }

  draw() {
    // A stopped screen sends no pictures, which is why start sets `running` before it draws.
    if (!this.running) return;
    for (const { socket, width } of this.viewers) socket.send(screenPicture(this.look, width));
  }

  /**
   * A controller of null means that the agent itself has control.
   */
  private control = () => ({
    controller: this.controller ? 'user' : 'agent',
    controller_user: this.controller,
  });

  hello({ socket, userId }: Viewer) {
    const { running } = this;
    const can_control = userId === this.ownerId;
    const state = { running, available: true, can_control, you: userId, ...this.size, ...this.control() };
    socket.send(JSON.stringify({ type: 'hello', ...state }));
  }

  start() {
    this.running = true;
    this.tell('control', this.control());
    this.draw();
  }

  hear(viewer: Viewer, told: ScreenMessage) {
    const { type, action, x, y, text, keys } = told;
    if (type === 'ping') return;
    // Recording comes before the control check, so refused input is in `heard` too. Only pings are
    // left out.
    this.heard.push(told);
    // A `view` message continues to the draw at the end, which delivers a picture in the new
    // width.
    if (type === 'view') viewer.width = told.max_width ?? viewer.width;
    if (type === 'start') return this.start();
    if (type === 'take' || (type === 'release' && this.controller === viewer.userId)) {
      this.controller = type === 'take' ? viewer.userId : null;
      return this.tell('control', this.control());
    }
    // Input from someone without control changes nothing on the screen, and only the sender gets
    // the error.
    if (['pointer', 'scroll', 'text', 'key'].includes(type) && this.controller !== viewer.userId) {
      return void viewer.socket.send(JSON.stringify({ type: 'error', error: 'take_control_first' }));
    }
    const { pointer } = this.look;
    if (x !== undefined && y !== undefined) Object.assign(pointer, { x, y });
    if (action === 'down' || action === 'up') pointer.down = action === 'down';
    // Typed text adds its length, and a key counts only if its name is one character: "a" adds 1,
    // "Enter" adds 0. Nothing lowers the count.
    this.look.written += text?.length ?? (keys?.length === 1 ? 1 : 0);
    this.draw();
  }
}

export class Screens {
  private readonly screens = new Map<string, AgentScreen>();
  private readonly tickets = new Map<string, { agentId: string; userId: string }>();

  constructor(private readonly world: World) {}

  /**
   * Creates the screen on first use and keeps it, so control and the typed length outlast a
   * viewer's connection.
   */
  of(agentId: string): AgentScreen {
    const owner = this.world.agents.get(agentId)?.owner_id ?? '';
    const screen = this.screens.get(agentId) ?? new AgentScreen(owner);
    this.screens.set(agentId, screen);
    return screen;
  }

  status(agentId: string, userId: string) {
    const screen = this.of(agentId);
    return {
      enabled: this.world.agents.get(agentId)?.desktop_access === true,
      running: screen.running,
      ...screen.size,
      can_control: screen.ownerId === userId,
      memory_used_mb: 1180,
      memory_limit_mb: MEMORY_LIMIT_MB,
    };
  }

  ticket(agentId: string, userId: string): string {
    const ticket = this.world.secret();
    this.tickets.set(ticket, { agentId, userId });
    return ticket;
  }

  /**
   * The ticket alone decides who the viewer is and which screen they see, so nothing else about
   * the user is passed in.
   */
  accept(socket: WebSocket, ticket: string, width: number) {
    const holder = this.tickets.get(ticket);
    // Each ticket works only once.
    this.tickets.delete(ticket);
    // Codes from 4000 to 4999 are left to applications by the WebSocket protocol.
    if (!holder) return socket.close(4403, 'denied');
    const screen = this.of(holder.agentId);
    const viewer = { socket, userId: holder.userId, width };
    screen.viewers.add(viewer);
    // Node throws when an `error` event has no listener, so this empty one keeps a broken
    // connection from ending the process.
    socket.on('error', () => {});
    socket.on('close', () => screen.viewers.delete(viewer));
    socket.on('message', (data) => {
      // JSON that doesn't fit the schema leaves `data` undefined and is ignored.
      const request = message.safeParse(JSON.parse(String(data))).data;
      if (request) screen.hear(viewer, request);
    });
    // The greeting goes first, so the client knows the screen's size before the first picture
    // arrives.
    screen.hello(viewer);
    screen.draw();
  }

  /**
   * With null, connections break off without a closing handshake, as in a network failure. With a
   * number, they close properly with that code.
   */
  cut(code: number | null) {
    for (const { viewers } of this.screens.values()) {
      for (const { socket } of viewers)
        if (code === null) socket.terminate();
        else socket.close(code);
    }
  }
}
