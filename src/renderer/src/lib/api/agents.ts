/*
 * Provides the requests for agents, their instruction versions, triggers, connections and
 * activity. Lists and details that need checking go through readers, some of which are built here
 * with `record`. `listAgents` can fall back to an older endpoint, whose records are converted to
 * the same `Agent` type, so callers needn't know which one answered. Creating an agent may take
 * two requests, which have to run in order because the second needs the new id.
 */
import { readAgent, readAgentDetail, readTemplateInstall } from '@/lib/readers/agents';
import { readAgentModule } from '@/lib/readers/modules';
import { id, list, number, orNull, record, text, time } from '@/lib/readers/reader';
import type { Agent, AgentDetail, AgentRuntime, AgentTrigger } from '@/lib/records/agents';
import type { AgentModule } from '@/lib/records/modules';
import { slugify } from '@/lib/slug';
import { currentLang } from '@/lib/texts/translate';
import { toApiError } from './api-error';
import { path, query } from './path';
import { listOf, withoutEmpty } from './responses';
import { AGENTS } from './start-paths';
import type { Transport } from './transport';

/** A trigger as the page sends it, without an id. The service assigns that. */
export type TriggerBody = Pick<AgentTrigger, 'type' | 'module_name' | 'event_type' | 'config' | 'is_active'>;

/**
 * `os_access`, `os_device_id` and `self_edit` aren't part of the body that creates the agent.
 * `createAgent` sends them afterwards in an update.
 */
export interface NewAgent {
  name: string;
  slug: string;
  job: string;
  instructions: string;
  runtime: AgentRuntime;
  avatar_color: string;
  when_to_use?: string;
  icon?: string | null;
  environment_access?: boolean;
  desktop_access?: boolean;
  device_access?: string[];
  triggers?: TriggerBody[];
  voice?: string | null;
  os_access?: Agent['os_access'];
  os_device_id?: string | null;
  self_edit?: boolean;
}

/** The changed fields of an agent. Triggers are sent without their ids. */
export type AgentPatch = Partial<Omit<AgentDetail, 'triggers'>> & { triggers?: TriggerBody[] };

export interface InstructionVersion {
  id: string;
  status: 'proposed' | 'applied' | 'rejected';
  instructions: string;
  previous?: string | null;
  reason?: string | null;
  author_type: string;
  created_at?: string;
}

interface AgentConnections {
  modules: AgentModule[];
}

/**
 * Each entry names a module with its own switch, events and polling. `blocked_tools` may be left
 * out.
 */
export interface ConnectionsBody {
  modules: {
    module_name: string;
    enabled: boolean;
    events: string[];
    polling: string[];
    blocked_tools?: string[];
  }[];
}

interface Post {
  channel_id: string;
  message_id: string;
  thread_root_id?: string | null;
}

/**
 * One run of an agent. Only `run_id`, `status` and `started_at` are certain to be there, so a view
 * has to cope without a trigger, an end time or posts.
 */
export interface ActivityItem {
  run_id: string;
  agent_id?: string;
  source?: string;
  status: string;
  outcome?: string | null;
  silent_reason?: string | null;
  trigger?: Partial<
    Record<
      'title' | 'module_name' | 'module_display_name' | 'event_type' | 'event_label' | 'url',
      string | null
    >
  > | null;
  started_at: string;
  finished_at?: string | null;
  error?: string | null;
  posted?: Post[];
  steps_count?: number;
}

/**
 * `org_id` must be given explicitly, with null if there is no organisation, so a caller can't
 * forget it unnoticed.
 */
interface TemplateInstall {
  template: string;
  lang: string;
  runtime: AgentRuntime;
  org_id: string | null;
}

/**
 * The empty first argument means that no field is required, so a trigger with only a title is
 * still readable.
 */
const readActivityTrigger = record<NonNullable<ActivityItem['trigger']>>(
  {},
  {
    title: orNull(text),
    module_name: orNull(text),
    module_display_name: orNull(text),
    event_type: orNull(text),
    event_label: orNull(text),
    url: orNull(text),
  },
);

/**
 * The first argument lists the required fields, the second the optional ones. Fields wrapped in
 * `orNull` may also be null, whereas `agent_id`, `source`, `posted` and `steps_count` don't allow
 * for null.
 */
const readActivityItem = record<ActivityItem>(
  { run_id: id, status: text, started_at: time },
  {
    agent_id: id,
    source: text,
    outcome: orNull(text),
    silent_reason: orNull(text),
    trigger: orNull(readActivityTrigger),
    finished_at: orNull(time),
    error: orNull(text),
    posted: list(record<Post>({ channel_id: id, message_id: id }, { thread_root_id: orNull(id) })),
    steps_count: number,
  },
);

/**
 * Typed as `unknown[]` so that `includes` accepts a value that hasn't been checked yet.
 */
const VERSION_STATES: readonly unknown[] = ['proposed', 'applied', 'rejected'];

const readInstructionVersion = record<InstructionVersion>(
  {
    id,
    // A version with an unknown status is dropped, because the status decides what the person can do with it.
    status: (value) => (VERSION_STATES.includes(value) ? (value as InstructionVersion['status']) : undefined),
    instructions: text,
    author_type: text,
  },
  { previous: orNull(text), reason: orNull(text), created_at: time },
);

export const agentEndpoints = (api: Transport) => {
  // Defined outside the returned object because `createAgent` calls it for its second request. The
  // patch needs to contain only the changed fields, although the method is PUT.
  const updateAgent = async (agent: string, patch: AgentPatch, org?: string | null) =>
    api.req<Agent>('PUT', path`/agents/${agent}`, patch, { org });

  return {
    updateAgent,
    // Tries `AGENTS` first and uses the older `/agents` if the service doesn't know that endpoint.
    // Both requests are made for the same organisation.
    listAgents: async (org?: string | null): Promise<Agent[]> => {
      try {
        return await api.readList(readAgent, 'GET', AGENTS, undefined, { org });
      } catch (error) {
        // Other errors are passed on. A refused or failed request must not be hidden behind a
        // second one that returns less detailed agents.
        if (!toApiError(error).isMissing) throw error;
        return (await api.readList(readPlainAgent, 'GET', '/agents', undefined, { org })).map(fromPlainAgent);
      }
    },
    getAgent: async (agent: string, org?: string | null) =>
      api.read(readAgentDetail, 'GET', path`/agents/${agent}`, undefined, { org }),
    createAgentFromTemplate: (install: TemplateInstall) =>
      api.read(readTemplateInstall, 'POST', '/bolm/agents/from-template', install),
    /** Some settings need a second request. If only that one fails, the error contains the id of the created agent. */
    createAgent: async (fields: NewAgent): Promise<Agent> => {
      const agent = await api.req<Agent>('POST', '/agents', createBody(fields));
      // Spreading `false` or `undefined` adds no fields. With `os_access` set to `off` and
      // `self_edit` set to true, the result is just `{ self_edit: true }`.
      const followUp: AgentPatch = {
        ...(fields.os_access &&
          fields.os_access !== 'off' && {
            os_access: fields.os_access,
            os_device_id: fields.os_device_id ?? null,
          }),
        ...(fields.self_edit && { self_edit: true }),
      };
      // Without extra settings, the answer to the first request is the result. Otherwise it is the
      // answer to the update, which includes them.
      if (Object.keys(followUp).length === 0) return agent;
      try {
        return await updateAgent(agent.id, followUp);
      } catch (failure) {
        // The agent exists by now, so a caller that simply tried again would create a second one.
        // With `createdAgentId` it can continue with the existing agent.
        const error = toApiError(failure);
        error.createdAgentId = agent.id;
        throw error;
      }
    },
    // The `undefined` fills the place of the body, because the options with the organisation come
    // after it.
    deleteAgent: async (agent: string, org?: string | null): Promise<void> => {
      await api.req('DELETE', path`/agents/${agent}`, undefined, { org });
    },
    stopAgent: async (agent: string, org?: string | null) =>
      api.req('POST', path`/bolm/agents/${agent}/stop`, undefined, { org }),

    listInstructionVersions: async (agent: string) =>
      listOf(
        await api.req('GET', path`/agents/${agent}/instructions/versions`),
        'versions',
        readInstructionVersion,
      ),
    // The action is the last part of the path, as in `/agents/a1/instructions/versions/v2/accept`.
    // The answer may be undefined, so callers have to allow for that before they read the new
    // instructions.
    decideInstructionVersion: async (
      agent: string,
      version: string,
      action: 'accept' | 'reject' | 'revert',
    ) =>
      api.req<{ instructions?: string; status?: string } | undefined>(
        'POST',
        path`/agents/${agent}/instructions/versions/${version}/${action}`,
      ),

    // Returns the triggers from the answer to the change, so no further request is needed to show
    // them. `deleteAgentTrigger` does the same.
    updateAgentTrigger: async (
      agent: string,
      trigger: string,
      patch: { is_active?: boolean; cron?: string; timezone?: string; prompt?: string },
    ) =>
      listOf<AgentTrigger>(
        await api.req('PATCH', path`/agents/${agent}/triggers/${trigger}`, patch),
        'triggers',
      ),
    deleteAgentTrigger: async (agent: string, trigger: string) =>
      listOf<AgentTrigger>(await api.req('DELETE', path`/agents/${agent}/triggers/${trigger}`), 'triggers'),

    getConnections: async (
      agent: string,
      { includeInactive, org }: { includeInactive?: boolean; org?: string | null } = {},
    ): Promise<AgentConnections> => {
      // With `includeInactive` set, the parameter is `1`. The language is sent along in the query,
      // as it is in `updateConnections`.
      const search = query({ lang: currentLang(), include_inactive: includeInactive && '1' });
      // Only the part with the id goes through `path`. The query is already built and is appended
      // as it is.
      const at = `${path`/bolm/agents/${agent}/connections`}?${search}`;
      const answer = await api.req('GET', at, undefined, { org });
      return { modules: listOf(answer, 'modules', readAgentModule) };
    },
    // The answer isn't returned. To see the connections as the service has stored them, call
    // `getConnections` afterwards.
    updateConnections: async (
      agent: string,
      connections: ConnectionsBody,
      org?: string | null,
    ): Promise<void> => {
      const at = `${path`/bolm/agents/${agent}/connections`}?lang=${currentLang()}`;
      await api.req('PUT', at, connections, { org });
    },

    // Returns one page of runs. To get older ones, pass the time and the id of the last known run
    // as `before` and `beforeId`.
    listActivity: async (
      agent: string,
      options: { limit?: number; before?: string; beforeId?: string; kind?: string } = {},
    ) => {
      const { limit = 30, before, beforeId, kind } = options;
      // `beforeId` counts only together with `before`. Given alone, it is left undefined here.
      // Without options, `limit` is the string `30`.
      const search = query({ limit: String(limit), before, before_id: before && beforeId, kind });
      return api.readList(readActivityItem, 'GET', `${path`/bolm/agents/${agent}/activity`}?${search}`);
    },
  };
};

/**
 * Builds the body for the first request of `createAgent`. The job is sent as `job` and
 * `description`, the colour as `avatar_color` and `color`. `environment_access` has its own check
 * so that an explicit `false` is sent too. For an empty `device_access` or `triggers`, the
 * `length` check yields 0, so `withoutEmpty` doesn't get an empty array.
 */
const createBody = (fields: NewAgent) => ({
  name: fields.name,
  slug: fields.slug,
  job: fields.job,
  description: fields.job,
  instructions: fields.instructions,
  ...withoutEmpty({ when_to_use: fields.when_to_use }),
  runtime: fields.runtime,
  avatar_color: fields.avatar_color,
  color: fields.avatar_color,
  is_active: true,
  ...withoutEmpty({ icon: fields.icon }),
  ...(fields.environment_access !== undefined && { environment_access: fields.environment_access }),
  ...withoutEmpty({
    desktop_access: fields.desktop_access,
    device_access: fields.device_access?.length && fields.device_access,
    triggers: fields.triggers?.length && fields.triggers,
    voice: fields.voice,
  }),
});

/** An agent as the older endpoint `/agents` returns it, which is used if the service doesn't support `AGENTS`. */
interface PlainAgent {
  id: string;
  name: string;
  slug?: string | null;
  job?: string | null;
  /**
   * Used as the job if `job` is missing or null.
   */
  description?: string | null;
  runtime?: string;
  avatar_color?: string | null;
  /**
   * Used as the avatar colour if `avatar_color` is missing or null.
   */
  color?: string | null;
  icon?: string | null;
  is_active: boolean;
}

/**
 * Only an explicit `false` makes an agent inactive. A null, for example, counts as active.
 */
const readPlainAgent = record<PlainAgent>(
  { id, name: text, is_active: (value) => value !== false },
  {
    slug: orNull(text),
    job: orNull(text),
    description: orNull(text),
    runtime: text,
    avatar_color: orNull(text),
    color: orNull(text),
    icon: orNull(text),
  },
);

/**
 * Fills the gaps that the older record leaves. An empty slug is replaced by one made from the
 * name, and a runtime other than `claude_code` or `codex` becomes `zavi`. The record has no
 * status, so the state is derived from `is_active`: false gives `sleeping`, true gives `idle`. A
 * working agent therefore appears as `idle` here.
 */
const fromPlainAgent = (agent: PlainAgent): Agent => ({
  id: agent.id,
  name: agent.name,
  slug: agent.slug || slugify(agent.name),
  job: agent.job ?? agent.description ?? null,
  runtime: agent.runtime === 'claude_code' || agent.runtime === 'codex' ? agent.runtime : 'zavi',
  avatar_color: agent.avatar_color ?? agent.color ?? null,
  icon: agent.icon ?? null,
  is_active: agent.is_active,
  status: { state: agent.is_active ? 'idle' : 'sleeping' },
});
