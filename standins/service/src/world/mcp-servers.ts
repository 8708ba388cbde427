import type { McpAuth, McpServer, McpTool } from '@/lib/records/mcp-servers';
import { ServiceError } from '../http/errors';
import type { Live } from '../live';
import type { Asker, Modules } from './modules';
import type { World } from './world';

interface McpHello {
  link_id: string;
  name: string;
  servers: { id: string; state: string }[];
}

interface McpAnswer {
  request_id: string;
  ok: boolean;
  content: { type: string; text?: string }[];
  isError?: true;
  error_code?: string;
}

interface Row {
  asker: Asker;
  server: McpServer;
}

interface NewRemote {
  url: string;
  name?: string;
  auth_type?: McpServer['auth_type'];
  header_name?: string;
  header_value?: string;
  client_id?: string;
}

const FORECAST = { name: 'forecast', title: 'Forecast', annotations: { readOnlyHint: true } };

/** Manages people's own MCP servers. Remote ones are simulated; those on people's computers are real. */
export class McpServers {
  private readonly rows = new Map<string, Row>();
  private readonly devices = new Map<string, McpHello>();
  private readonly filled = new Set<string>();
  private readonly signIns = new Map<string, string>();
  private readonly calls = new Map<string, (answer: McpAnswer) => void>();

  constructor(
    private readonly world: World,
    private readonly live: Live,
    private readonly modules: Modules,
  ) {
    live.onLink('mcp', (connection, type, data) => {
      if (type === 'mcp.result') return this.calls.get((data as McpAnswer).request_id)?.(data as McpAnswer);
      const hello = data as McpHello;
      const isNew = !this.devices.has(hello.link_id);
      this.devices.set(hello.link_id, hello);
      if (!isNew) return;
      this.tell(connection.userId, hello.link_id);
      connection.socket.once('close', () => {
        this.devices.delete(hello.link_id);
        this.tell(connection.userId, hello.link_id);
      });
    });
  }

  /** Notifies the person that the servers on a computer have come online or gone offline. */
  private tell(user: string, link: string) {
    for (const { asker, server } of this.rows.values())
      if (asker.user === user && server.device?.id === link) this.changed(server.id);
  }

  private changed(id: string) {
    const { asker } = this.row(id);
    this.live.toAll('mcp.server', { server: this.view(id) }, asker);
  }

  private agents = ({ user, org }: Asker) =>
    this.world.agentsOf(user, org).filter((agent) => agent.kind !== 'guide');

  private row(id: string, asker?: Asker): Row {
    const row = this.rows.get(id);
    if (!row || (asker && (row.asker.user !== asker.user || row.asker.org !== asker.org)))
      throw new ServiceError(404, 'not_found', 'There is no such MCP server.');
    return row;
  }

  view(id: string, as?: Asker): McpServer {
    const { asker, server } = this.row(id, as);
    const all = this.agents(asker);
    const users = all.filter((agent) => this.modules.use(agent.id, server.module_name).enabled);
    const { device } = server;
    const hello = this.devices.get(device?.id ?? '');
    return {
      ...server,
      device: device && { ...device, name: hello?.name ?? device.name, online: Boolean(hello) },
      tools_count: server.tools?.length ?? 0,
      agents: users.map(({ id, name }) => ({ id, name })),
      agents_count: users.length,
      agents_available: all.length,
    };
  }

  /** Returns the person's servers. Everybody who has agents starts with a demo server. */
  list(asker: Asker): McpServer[] {
    const place = `${asker.user} ${asker.org}`;
    const agents = this.agents(asker);
    if (agents.length && !this.filled.has(place)) {
      this.filled.add(place);
      const id = this.filled.size === 1 ? 'mcp_weather' : `mcp_weather_${this.filled.size}`;
      this.add(asker, id, {
        name: 'Wetterwarte',
        url: 'https://weather.example.com/mcp',
        description: 'Wind, Regen und Temperatur / wind, rain and temperature',
        icon: 'cloud-sun',
        location: 'remote',
        auth_type: 'none',
        approval: 'never',
        tools: [FORECAST],
      });
      for (const agent of agents.slice(0, 2)) this.modules.use(agent.id, `mcp:${id}`).enabled = true;
    }
    return [...this.rows.values()]
      .filter((row) => row.asker.user === asker.user && row.asker.org === asker.org)
      .map(({ server }) => this.view(server.id));
  }

  private add(asker: Asker, id: string, server: Partial<McpServer> & { name: string }) {
    const basics = { id, module_name: `mcp:${id}`, state: 'ok', last_checked_at: this.world.now() };
    this.rows.set(id, { asker, server: { ...basics, ...server } });
    return this.view(id);
  }

  change(asker: Asker, id: string, patch: Partial<McpServer>) {
    Object.assign(this.row(id, asker).server, patch);
    this.changed(id);
    return this.view(id);
  }

  remove(asker: Asker, id: string) {
    this.row(id, asker);
    this.rows.delete(id);
    this.live.toAll('mcp.server', { server_id: id, deleted: true }, asker);
  }

  /**
   * Returns how to connect the server at a URL. The first part of the host name selects what to simulate: "oauth",
   * "manual" (OAuth without automatic registration), "key", "gone" (unreachable), or no sign-in.
   */
  probe(url: string) {
    const { host } = new URL(url);
    const kind = host.split('.')[0];
    if (kind === 'gone') throw new ServiceError(502, 'unreachable', `${host} does not answer.`);
    const auth: McpAuth =
      kind === 'oauth' || kind === 'manual' ? 'oauth' : kind === 'key' ? 'header' : 'none';
    return {
      url,
      auth,
      oauth: auth === 'oauth' ? { dcr: kind !== 'manual' } : null,
      suggested_name: host.split('.').at(-2) ?? host,
      tools_count: auth === 'none' ? 1 : undefined,
      redirect_uri: auth === 'oauth' ? 'https://bolm.example/mcp/callback' : undefined,
    };
  }

  connect(asker: Asker, { header_value, client_id, ...given }: NewRemote, origin: string, known?: string) {
    const id = known ?? this.world.id('mcp');
    const url = known ? (this.row(id, asker).server.url ?? '') : given.url;
    const { auth, oauth, suggested_name } = this.probe(url);
    const wrong = auth === 'header' && header_value?.includes('wrong');
    if (auth === 'oauth' && oauth?.dcr === false && !client_id)
      throw new ServiceError(422, 'client_id', 'This server needs a Client-ID of your own.');
    const state = auth === 'oauth' ? 'pending' : wrong ? 'auth_required' : 'ok';
    const next = {
      state,
      auth_type: auth,
      header_name: given.header_name ?? null,
      last_error: wrong ? '401 invalid token' : null,
      last_checked_at: this.world.now(),
      tools: state === 'ok' ? [FORECAST] : [],
    };
    const server = known
      ? this.change(asker, id, next)
      : this.add(asker, id, {
          ...next,
          name: given.name || suggested_name,
          url,
          location: 'remote',
        });
    if (auth !== 'oauth') return { server };
    const ticket = this.world.secret();
    this.signIns.set(ticket, id);
    return { server, authorize_url: `${origin}/mcp-sign-in/${ticket}` };
  }

  /** Ends the sign-in at the provider, and returns the link that leads back to the application. */
  finishSignIn(ticket: string, allowed: boolean): string {
    const id = this.signIns.get(ticket);
    if (!id) throw new ServiceError(404, 'not_found', 'This sign-in has ended.');
    const checked = { last_checked_at: this.world.now() };
    const done = allowed
      ? { ...checked, state: 'ok', last_error: null, tools: [FORECAST] }
      : { ...checked, last_error: 'access_denied' };
    this.change(this.row(id).asker, id, done);
    return `zavi-bolm://mcp/${id}?status=${allowed ? 'ok' : 'error'}`;
  }

  addLocal(asker: Asker, link: string, name: string, tools: McpTool[]) {
    return this.add(asker, this.world.id('mcp'), {
      name,
      tools,
      location: 'local',
      device: { id: link, name: '', online: true },
    });
  }

  useOf(asker: Asker, id: string) {
    const server = this.view(id, asker);
    const agents = this.agents(asker).map((agent) => {
      const { enabled, blocked } = this.modules.use(agent.id, server.module_name);
      return {
        id: agent.id,
        name: agent.name,
        is_active: agent.is_active,
        runtime: agent.runtime,
        enabled,
        blocked,
      };
    });
    const blocks = new Set(agents.filter(({ enabled }) => enabled).map(({ blocked }) => blocked.join()));
    const blocked_tools = blocks.size > 1 ? null : ([...blocks][0]?.split(',').filter(Boolean) ?? []);
    return { server, agents: agents.map(({ blocked: _, ...agent }) => agent), blocked_tools };
  }

  setUse(asker: Asker, id: string, chosen: string[], blocked?: string[]) {
    const { module_name } = this.row(id, asker).server;
    for (const agent of this.agents(asker)) {
      const use = this.modules.use(agent.id, module_name);
      use.enabled = chosen.includes(agent.id);
      if (blocked && use.enabled) use.blocked = blocked;
    }
    this.changed(id);
    return this.view(id);
  }

  /** Calls a tool of a server on the person's computer, as an agent would. */
  call(id: string, tool: string, values: object = {}, more: object = {}): Promise<McpAnswer> {
    const { asker } = this.row(id);
    const request_id = this.world.id('call');
    const request = { request_id, server_id: id, tool, arguments: values, ...more };
    this.live.toUser(asker.user, 'mcp.request', request, (one) => one.links.has('mcp'));
    return new Promise((done) => {
      this.calls.set(request_id, done);
    });
  }
}
