import { Listeners } from 'bolm-ui/listeners';
import type { ConnectionsBody } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentModule } from '@/lib/records/modules';
import { registerModuleNames } from '@/store/modules';
import { onModulesChanged } from '@/ui/window-events';
import { type ConnectionDraft, connectionDraftOf, type ModuleConnectionDraft } from './connection-rules';

export interface ConnectionsState {
  /** As the service has them; null until they are loaded. */
  data: readonly AgentModule[] | null;
  /** As the person has chosen. */
  draft: ConnectionDraft;
  loadError: ApiError | null;
}

/** What changes in one module; made of how it stands, for other changes may have come between. */
export type ConnectionChange = (now: ModuleConnectionDraft) => Partial<ModuleConnectionDraft>;

interface Told {
  saved: () => void;
  failed: (failure: unknown) => void;
}

interface Change {
  module: string;
  change: ConnectionChange;
  told: Told;
}

/** The same draft where there is no such module. */
function changed(draft: ConnectionDraft, { module, change }: Change): ConnectionDraft {
  const now = draft[module];
  return now ? { ...draft, [module]: { ...now, ...change(now) } } : draft;
}

const EMPTY: ConnectionsState = { data: null, draft: {}, loadError: null };

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** The service takes all modules at once. What the organisation doesn't allow is left out unless the agent has it. */
const bodyOf = (data: readonly AgentModule[], draft: ConnectionDraft): ConnectionsBody => ({
  modules: data.flatMap(({ module_name, org_active }) => {
    const { enabled, events, polling, blocked } = draft[module_name]!;
    if (org_active === false && !enabled) return [];
    return { module_name, enabled, events, polling, blocked_tools: blocked };
  }),
});

/**
 * The modules of one agent. Every page that shows them shares it, and it saves by itself, one request after another:
 * a page may be gone before its change is stored.
 */
export class AgentConnections {
  private state = EMPTY;
  private readonly listeners = new Listeners('agent connections');
  private waiting: Change[] = [];
  /** What the service told or took last. `data` is older until it is loaded again. */
  private stored: ConnectionDraft = {};
  private saving = false;
  private asked = 0;
  private viewers = 0;
  private stopWatching = () => {};

  constructor(
    private readonly api: ApiClient,
    private readonly agentId: string,
  ) {}

  readonly snapshot = () => this.state;

  readonly subscribe = (listener: () => void) => {
    const end = this.listeners.subscribe(listener);
    this.viewers += 1;
    if (this.viewers === 1) this.watch();
    return () => {
      end();
      this.viewers -= 1;
      if (this.viewers === 0) this.stopWatching();
    };
  };

  private watch() {
    const look = () => {
      if (!this.state.loadError?.isMissing) void this.load(true);
    };
    const stop = onModulesChanged(look);
    window.addEventListener('focus', look);
    this.stopWatching = () => {
      stop();
      window.removeEventListener('focus', look);
    };
    void this.load(this.state.data !== null);
  }

  private set(fields: Partial<ConnectionsState>) {
    this.state = { ...this.state, ...fields };
    this.listeners.tell();
  }

  readonly load = async (quiet = false): Promise<void> => {
    this.asked += 1;
    const mine = this.asked;
    if (!quiet) this.set({ loadError: null });
    try {
      const { modules } = await this.api.getConnections(this.agentId, { includeInactive: true });
      // A save under way loads again by itself.
      if (mine !== this.asked || this.saving) return;
      registerModuleNames(modules);
      this.stored = connectionDraftOf(modules);
      this.set({ data: modules, draft: this.stored, loadError: null });
    } catch (failure) {
      if (mine === this.asked && !this.state.data) this.set({ loadError: toApiError(failure) });
    }
  };

  apply(module: string, change: ConnectionChange, told: Told): void {
    const one = { module, change, told };
    const draft = changed(this.state.draft, one);
    if (draft === this.state.draft) return;
    this.set({ draft });
    this.waiting.push(one);
    if (!this.saving) void this.save();
  }

  private async save() {
    this.saving = true;
    while (this.waiting.length > 0) {
      const changes = this.waiting.splice(0);
      const { told } = changes.at(-1)!;
      try {
        // Another device may have taken something from the agent since: all modules are written at once.
        const { modules } = await this.api.getConnections(this.agentId, { includeInactive: true });
        this.stored = connectionDraftOf(modules);
        const draft = changes.reduce(changed, this.stored);
        if (same(draft, this.stored)) continue;
        await this.api.updateConnections(this.agentId, bodyOf(modules, draft));
        this.stored = draft;
        told.saved();
      } catch (failure) {
        // Nothing may look as if it held: a tool that seems blocked could still be used.
        this.waiting = [];
        this.set({ draft: this.stored });
        told.failed(failure);
      }
    }
    this.saving = false;
    await this.load(true);
  }
}

const byClient = new WeakMap<ApiClient, Map<string, AgentConnections>>();

/** One for each agent, as long as the person is signed in. */
export function connectionsOf(api: ApiClient, agentId: string): AgentConnections {
  const all = byClient.get(api) ?? new Map<string, AgentConnections>();
  byClient.set(api, all);
  const known = all.get(agentId) ?? new AgentConnections(api, agentId);
  all.set(agentId, known);
  return known;
}
