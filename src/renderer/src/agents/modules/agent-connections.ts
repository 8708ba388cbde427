import { Listeners } from 'bolm-ui/listeners';
import type { ConnectionsBody } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentModule } from '@/lib/records/modules';
import { registerModuleNames } from '@/store/agents/modules';
import { onModulesChanged } from '@/ui/window-events';
import { type ConnectionDraft, connectionDraftOf, type ModuleConnectionDraft } from './connection-rules';

export interface ConnectionsState {
  /** The modules as the service returned them; null until they are loaded. */
  data: readonly AgentModule[] | null;
  /** The person's choices, including those that aren't saved yet. */
  draft: ConnectionDraft;
  loadError: ApiError | null;
}

/** Returns the changed fields of one module. It gets the module's latest state, which may include other changes. */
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

/** Applies a change to a draft. Returns the same draft if it doesn't contain the module. */
function changed(draft: ConnectionDraft, { module, change }: Change): ConnectionDraft {
  const now = draft[module];
  return now ? { ...draft, [module]: { ...now, ...change(now) } } : draft;
}

const EMPTY: ConnectionsState = { data: null, draft: {}, loadError: null };

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Builds the request with all modules. Those that the organisation forbids are left out unless they are enabled. */
const bodyOf = (data: readonly AgentModule[], draft: ConnectionDraft): ConnectionsBody => ({
  modules: data.flatMap(({ module_name, org_active }) => {
    const { enabled, events, polling, blocked } = draft[module_name]!;
    if (org_active === false && !enabled) return [];
    return { module_name, enabled, events, polling, blocked_tools: blocked };
  }),
});

/**
 * Loads the modules of one agent and saves their changes, one request at a time. All pages of the agent share it, so a
 * change is saved even if its page has been closed.
 */
export class AgentConnections {
  private state = EMPTY;
  private readonly listeners = new Listeners('agent connections');
  private waiting: Change[] = [];
  /** The choices as last loaded or saved. After a save, `data` is out of date until it is reloaded. */
  private stored: ConnectionDraft = {};
  private saving = false;
  private asked = 0;
  private viewers = 0;
  private stopWatching = () => {};
  /** The agent's context, which the person may leave while choices wait. */
  private readonly org: string | null | undefined;

  constructor(
    private readonly api: ApiClient,
    private readonly agentId: string,
  ) {
    this.org = api.bolmOrg;
  }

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
    this.listeners.notify();
  }

  private request() {
    return this.api.getConnections(this.agentId, { includeInactive: true, org: this.org });
  }

  readonly load = async (quiet = false): Promise<void> => {
    this.asked += 1;
    const mine = this.asked;
    if (!quiet) this.set({ loadError: null });
    try {
      const { modules } = await this.request();
      // A running save reloads the modules when it is done.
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
        // Load the latest state first. A save writes all modules, and would otherwise undo changes from other devices.
        const { modules } = await this.request();
        this.stored = connectionDraftOf(modules);
        const draft = changes.reduce(changed, this.stored);
        if (same(draft, this.stored)) continue;
        await this.api.updateConnections(this.agentId, bodyOf(modules, draft), this.org);
        this.stored = draft;
        told.saved();
      } catch (failure) {
        // Without the failed choices. Otherwise, a tool could look blocked although the agent can use it.
        this.set({ draft: this.waiting.reduce(changed, this.stored) });
        told.failed(failure);
      }
    }
    this.saving = false;
    await this.load(true);
  }
}

const byClient = new WeakMap<ApiClient, Map<string, AgentConnections>>();

/** Returns the shared instance for an agent. It lasts as long as the person is signed in. */
export function connectionsOf(api: ApiClient, agentId: string): AgentConnections {
  const all = byClient.get(api) ?? new Map<string, AgentConnections>();
  byClient.set(api, all);
  const known = all.get(agentId) ?? new AgentConnections(api, agentId);
  all.set(agentId, known);
  return known;
}
