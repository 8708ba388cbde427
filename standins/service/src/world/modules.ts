import type { McpServer } from '@/lib/records/mcp-servers';
import type { AgentModule, ModuleCheck, ModuleLocalLink, ModuleRecord } from '@/lib/records/modules';
import { DEMO_CONNECTIONS, DEMO_USE, MODULES, type ModuleRow, NOT_ALLOWED, say } from '../demo/modules';
import { orgs, people } from '../demo/people';
import { notFound, ServiceError } from '../http/errors';
import type { Lang } from './types';
import type { World } from './world';

type Values = Record<string, string | boolean>;

interface Connection {
  via: string;
  values: Values;
  updated_at: string;
  check: ModuleCheck | null;
  /** The error with which the provider responds. Missing if the connection works. */
  fails?: string;
  /** How to reach a module that runs on the person's computer. */
  local?: ModuleLocalLink;
}

/** The module settings and connections in an organisation or a personal context. */
interface Place {
  active: Set<string>;
  /** Module → accepted version of its privacy notice. */
  accepted: Map<string, string>;
  shared: Map<string, Connection>;
  own: Map<string, Map<string, Connection>>;
}

interface Use {
  enabled: boolean;
  events: string[];
  polling: string[];
  blocked: string[];
}

/** The person who sends a request, and the context in which they work. */
export interface Asker {
  user: string;
  org: string | null;
}

const LAST_WEEK = new Date(Date.now() - 6 * 24 * 3_600_000).toISOString();

const isDemoOrg = (org: string | null) => orgs.some(({ id }) => id === org);

const demoConnections = (areShared: boolean) =>
  new Map<string, Connection>(
    DEMO_CONNECTIONS.filter(({ shared = false }) => shared === areShared).map(
      ({ module, via = 'oauth', fails, values = {} }) => [
        module,
        { via, values, fails, updated_at: LAST_WEEK, check: null },
      ],
    ),
  );

/** Manages modules: who has connected which, and how agents use them. */
export class Modules {
  private readonly places = new Map<string, Place>();
  /** Agent and module → how the agent uses the module. */
  private readonly uses = new Map<string, Use>();
  private readonly signIns = new Map<string, Asker & { module: string }>();

  constructor(private readonly world: World) {
    for (const [agent, modules] of Object.entries(DEMO_USE)) {
      for (const module of modules) this.use(agent, module).enabled = true;
    }
  }

  row(id: string): ModuleRow {
    const row = MODULES.find((each) => each.id === id);
    if (!row) throw notFound('Module not found');
    return row;
  }

  private place({ org, user }: Asker): Place {
    const key = org ?? user;
    let place = this.places.get(key);
    if (!place) {
      place = { active: new Set(), accepted: new Map(), shared: new Map(), own: new Map() };
      for (const { id } of MODULES) if (!org || !NOT_ALLOWED.includes(id)) place.active.add(id);
      if (isDemoOrg(org)) {
        place.accepted.set('mail', 'mail-3').set('ledger', 'ledger-1');
        place.shared = demoConnections(true);
      }
      this.places.set(key, place);
    }
    return place;
  }

  private own(asker: Asker): Map<string, Connection> {
    const place = this.place(asker);
    let own = place.own.get(asker.user);
    if (!own) {
      const isDemo = isDemoOrg(asker.org) && people.some(({ id }) => id === asker.user);
      own = isDemo ? demoConnections(false) : new Map();
      place.own.set(asker.user, own);
    }
    return own;
  }

  private connection(asker: Asker, id: string) {
    const own = this.own(asker).get(id);
    return own ?? this.place(asker).shared.get(id);
  }

  use(agent: string, module: string): Use {
    const key = `${agent} ${module}`;
    const use = this.uses.get(key) ?? { enabled: false, events: [], polling: [], blocked: [] };
    this.uses.set(key, use);
    return use;
  }

  view(asker: Asker, row: ModuleRow, lang: Lang): ModuleRecord {
    const { id, name, description, category, icon, auth, manual, provider, notice, fields = [] } = row;
    const place = this.place(asker);
    const own = this.own(asker).get(id);
    const connection = own ?? place.shared.get(id);
    const active = place.active.has(id);
    const check = connection?.check ?? null;
    const status = () => {
      if (asker.org && !active) return 'not_activated';
      if (!connection) return 'not_connected';
      return connection.fails || (check && !check.ok) ? 'error' : 'connected';
    };
    return {
      module_name: id,
      display_name: say(name, lang),
      description: say(description, lang),
      category,
      icon,
      auth,
      manual: manual ?? false,
      status: status(),
      connected: Boolean(connection),
      source: connection ? (own ? 'user' : 'org') : null,
      via: connection?.via ?? null,
      org_active: active,
      retired: row.retired ? { message: say(row.retired, lang) } : null,
      pre_install_url: row.preInstall ?? null,
      local: row.local ? (connection?.local ?? {}) : null,
      fields: fields.map(({ label, description: about, ...field }) => ({
        ...field,
        label: say(label, lang),
        description: about && say(about, lang),
        has_value: Boolean(field.secret && connection?.values[field.key]),
        value: field.secret ? undefined : connection?.values[field.key],
      })),
      check,
      agents: this.world
        .agentsOf(asker.user, asker.org)
        .filter((agent) => this.use(agent.id, id).enabled)
        .map((agent) => ({ id: agent.id, name: agent.name })),
      updated_at: connection?.updated_at ?? null,
      privacy_notice:
        notice === undefined
          ? null
          : {
              available: notice !== null,
              hash: notice,
              url: null,
              provider: provider ? { type: 'company', name: provider } : null,
            },
      reconnect: connection?.fails
        ? { message: lang === 'de' ? 'antwortet nicht.' : 'not responding.' }
        : null,
    };
  }

  list = (asker: Asker, lang: Lang) => MODULES.map((row) => this.view(asker, row, lang));

  document(id: string) {
    const row = this.row(id);
    if (!row.notice) throw notFound('No notice');
    const text = {
      de: `## Wer die Daten bekommt\n\n${row.provider} verarbeitet, was Agents über **${row.name[0]}** lesen und schreiben.\n\n## Wie lange\n\nSo lange, wie das Modul verbunden ist, danach noch 30 Tage.\n\n- Ort: Europäische Union\n- Fassung: ${row.notice}`,
      en: `## Who gets the data\n\n${row.provider} processes what agents read and write through **${row.name[1]}**.\n\n## For how long\n\nAs long as the module is connected, and 30 days after that.\n\n- Place: European Union\n- Version: ${row.notice}`,
    };
    return { module: id, text, published_at: '2026-01-05' };
  }

  private manages({ org, user }: Asker) {
    return !org || this.world.orgs.get(org)?.members.get(user) !== 'member';
  }

  accept(asker: Asker, id: string, hash: string, lang: Lang) {
    if (hash !== this.row(id).notice) throw this.refusal(id, lang);
    if (!this.manages(asker)) throw new ServiceError(403, 'admin_required', 'An admin has to accept this.');
    this.place(asker).accepted.set(id, hash);
  }

  private refusal(id: string, lang: Lang) {
    const message =
      lang === 'de'
        ? 'Lies und akzeptiere zuerst den Datenschutzhinweis.'
        : 'Read and accept the privacy notice first.';
    return new ServiceError(428, 'module_privacy_required', message, {
      notice: { ...this.document(id), hash: this.row(id).notice },
    });
  }

  /** Refuses the request unless the current privacy notice has been accepted. `hash` accepts that version first. */
  needConsent(asker: Asker, id: string, lang: Lang, hash?: string) {
    const { notice } = this.row(id);
    if (notice === undefined) return;
    if (notice === null) throw new ServiceError(428, 'module_privacy_unavailable', 'The notice is missing.');
    if (hash) this.accept(asker, id, hash, lang);
    if (this.place(asker).accepted.get(id) !== notice) throw this.refusal(id, lang);
  }

  connect(asker: Asker, id: string, via: string, values: Values = {}, local?: ModuleLocalLink) {
    const before = this.own(asker).get(id);
    const fails = Object.values(values).includes('wrong') ? '401 invalid token' : undefined;
    this.own(asker).set(id, {
      via,
      values: { ...before?.values, ...values },
      fails,
      updated_at: this.world.now(),
      check: null,
      local: local ?? before?.local,
    });
  }

  disconnect = (asker: Asker, id: string) => this.own(asker).delete(id);

  test(asker: Asker, id: string, cached: boolean): ModuleCheck {
    const connection = this.connection(asker, id);
    const row = this.row(id);
    if (cached && connection?.check) return connection.check;
    const about = { checked_at: this.world.now(), duration_ms: 180 + row.id.length * 17 };
    const fails = connection ? connection.fails : 'not connected';
    const check: ModuleCheck = fails
      ? { ok: false, error: fails, ...about }
      : { ok: true, tool: row.tools[0]?.[0], tools_count: row.tools.length, ...about };
    if (connection) connection.check = check;
    return check;
  }

  startSignIn(asker: Asker, module: string): string {
    const ticket = this.world.secret();
    this.signIns.set(ticket, { ...asker, module });
    return ticket;
  }

  finishSignIn(ticket: string, allowed: boolean): string {
    const signIn = this.signIns.get(ticket);
    if (!signIn) throw notFound('This sign-in has ended.');
    this.signIns.delete(ticket);
    const { module } = signIn;
    if (allowed) this.connect(signIn, module, 'oauth');
    return `zavi-bolm://modules/${module}?${allowed ? 'status=ok' : 'status=error&error=access_denied'}`;
  }

  allow(asker: Asker, id: string, on: boolean) {
    const { active } = this.place(asker);
    if (on) active.add(this.row(id).id);
    else active.delete(id);
  }

  connections(asker: Asker, agent: string, lang: Lang, mcp: McpServer[] = []): AgentModule[] {
    const entries = (list: ModuleRow['events'], on: string[]) =>
      (list ?? []).map(([type, label]) => ({
        event_type: type,
        label: say(label, lang),
        subscribed: on.includes(type),
      }));
    const servers = mcp.map(
      ({ module_name, name, description, tools = [] }): AgentModule => ({
        module_name,
        display_name: name,
        description,
        kind: 'mcp',
        enabled: this.use(agent, module_name).enabled,
        connected: true,
        events: [],
        polling: [],
        tools: tools.map(({ name: tool, title }) => ({
          name: tool,
          label: title,
          blocked: this.use(agent, module_name).blocked.includes(tool),
        })),
      }),
    );
    const own = MODULES.map((row) => {
      const { module_name, display_name, icon, description, connected, org_active, retired, check } =
        this.view(asker, row, lang);
      const { enabled, events, polling, blocked } = this.use(agent, row.id);
      return {
        module_name,
        display_name,
        icon,
        description,
        kind: 'module',
        enabled,
        connected,
        org_active,
        retired: Boolean(retired),
        check_error: check && !check.ok ? check.error : null,
        events: entries(row.events, events),
        polling: entries(row.polling, polling),
        tools: row.tools.map(([name, label]) => ({
          name,
          label: say(label, lang),
          blocked: blocked.includes(name),
        })),
      };
    });
    return [...own, ...servers];
  }

  setUse(agent: string, module: string, use: Use) {
    Object.assign(this.use(agent, module), use);
  }
}
