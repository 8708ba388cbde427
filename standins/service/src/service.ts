import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { Accounts } from './accounts';
import { type ApprovalRequest, Approvals } from './agents/approvals';
import { Devices } from './agents/devices';
import { Instructions } from './agents/instructions';
import { AgentWorker } from './agents/worker';
import { Board } from './board/board';
import { fillDemo } from './demo/fill';
import { answerRequest } from './http/answer';
import { RequestLog } from './http/request-log';
import { Legal } from './legal';
import { Live } from './live';
import { PREVIEW_DOMAIN, Previews } from './previews/previews';
import { Pseudonyms } from './privacy/pseudonyms';
import { PrivacySettingsStore } from './privacy/settings';
import { Screens } from './screen/screens';
import { SecondFactor } from './second-factor';
import { Secrets } from './secrets/secrets';
import { VoiceCalls } from './speech/calls';
import { Recogniser } from './speech/recogniser';
import { Switches } from './switches';
import { Conversations, type NewMessage } from './world/conversations';
import { McpServers } from './world/mcp-servers';
import { Modules } from './world/modules';
import { ReadState } from './world/unread';
import { World } from './world/world';

interface ServiceOptions {
  /** 0 takes a free one. */
  port?: number;
  /** How long agents take: 1 is lifelike, 0.01 suits tests. */
  pace?: number;
  log?: (line: string) => void;
}

/** Everything a request handler can reach. */
export class Service {
  readonly world = new World();
  readonly live = new Live(this.world);
  readonly reads = new ReadState(this.world);
  readonly talk = new Conversations(this.world, this.live, this.reads);
  readonly approvals = new Approvals(this.world, this.talk);
  readonly modules = new Modules(this.world);
  readonly mcp = new McpServers(this.world, this.live, this.modules);
  readonly secrets = new Secrets(this.live);
  readonly privacy = new PrivacySettingsStore();
  readonly pseudonyms = new Pseudonyms(this.world, this.privacy);
  readonly devices = new Devices(this.world, this.live);
  readonly previews = new Previews(this.world, this.live);
  readonly screens = new Screens(this.world);
  /** Where an agent's memory of a place was cut, and how much it kept. */
  readonly memory = new Map<string, { at: string; kept: number }>();
  readonly accounts = new Accounts(this.world, (token) => this.live.end(token));
  readonly instructions = new Instructions(this.world);
  readonly legal = new Legal();
  readonly secondFactor = new SecondFactor(this.world, this.accounts);
  readonly speech = new Recogniser((token) => this.accounts.userOf(token) !== null);
  readonly calls = new VoiceCalls(this.live);
  readonly switches = new Switches((code) => {
    this.live.cut(code);
    this.speech.cut();
  });
  readonly agents: AgentWorker;
  readonly board: Board;
  readonly log: RequestLog;

  readonly pace: number;

  constructor(options: ServiceOptions) {
    this.pace = options.pace ?? 1;
    this.agents = new AgentWorker(this.world, this.live, this.talk, this.approvals, this.pace);
    this.log = new RequestLog(options.log ?? (() => {}));
    fillDemo(this.world, this.reads);
    this.board = new Board(this.world, this.live);
    this.talk.isPseudonymised = this.pseudonyms.touches;
  }

  /** Sends any live event, to everyone or to one person or context. */
  push = (type: string, data: unknown, to?: { user?: string; org?: string | null }) =>
    this.live.toAll(type, data, to);

  /** Writes a message as anyone. */
  say = (message: NewMessage) => this.talk.say(message);

  ask = (request: ApprovalRequest) => this.approvals.ask(request);

  close() {
    this.agents.close();
    this.approvals.close();
  }
}

function acceptSocket(service: Service, sockets: WebSocketServer) {
  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const url = new URL(request.url ?? '/', 'http://localhost');
    const { dead, refuseSockets, refuseOrgs } = service.switches;
    const isScreen = url.pathname === '/ws/screen';
    const isSpeech = url.pathname === '/bolm/transcribe/stream';
    if (dead || !(isScreen || isSpeech || url.pathname === '/ws/bolm')) return void socket.destroy();
    if (isSpeech) return sockets.handleUpgrade(request, socket, head, (ws) => service.speech.accept(ws));
    if (isScreen) {
      const { searchParams: asked } = url;
      return sockets.handleUpgrade(request, socket, head, (ws) =>
        service.screens.accept(ws, asked.get('ticket') ?? '', Number(asked.get('max_width')) || 960),
      );
    }
    if (refuseSockets === 'early') {
      return void socket.end('HTTP/1.1 503 Service Unavailable\r\nConnection: close\r\n\r\n');
    }
    sockets.handleUpgrade(request, socket, head, (ws) => {
      const token = url.searchParams.get('token') ?? '';
      const user = service.accounts.userOf(token);
      const asked = url.searchParams.get('org');
      const org = asked === null ? (user?.currentOrg ?? null) : asked === 'personal' ? null : asked;
      if (refuseSockets !== null) ws.close(refuseSockets);
      // The socket of a computer names no context.
      else if (!user) ws.close(asked === null ? 4001 : 4401, 'unauthorized');
      else if (!user.emailVerified) ws.close(4401, 'email_unverified');
      else if (refuseOrgs || !service.world.belongs(user.id, org)) ws.close(4403, 'org_forbidden');
      else service.live.accept(ws, user.id, org, token);
    });
  };
}

export async function startService(options: ServiceOptions = {}) {
  const service = new Service(options);
  const server = createServer((request: IncomingMessage, response: ServerResponse) => {
    void answerRequest(service, request, response);
  });
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 * 1024 });
  server.on('upgrade', acceptSocket(service, sockets));
  // Only this machine may reach it: its accounts and their password are known to everyone.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${port}`,
    wsUrl: `ws://127.0.0.1:${port}`,
    /** What an application needs in its environment to find it. */
    env: {
      ZAVI_API_URL: `http://127.0.0.1:${port}`,
      ZAVI_WS_URL: `ws://127.0.0.1:${port}`,
      BOLM_STANDIN_HOSTS: `${PREVIEW_DOMAIN}=http://127.0.0.1:${port}/_previews`,
    },
    service,
    state: service.world,
    switches: service.switches,
    requests: service.log.requests,
    push: service.push,
    say: service.say,
    ask: service.ask,
    devices: service.devices,
    speech: service.speech,
    calls: service.calls,
    close: async () => {
      service.close();
      service.live.cut(null);
      service.screens.cut(null);
      service.speech.cut();
      server.closeAllConnections();
      await new Promise<void>((resolve) => server.close(() => resolve()));
    },
  };
}

export type RunningService = Awaited<ReturnType<typeof startService>>;
