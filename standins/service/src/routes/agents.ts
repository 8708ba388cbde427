/*
 * Handles the requests that create, read, change, stop and delete agents, list their runs and edit
 * the person's own profile. Schemas check the input first, then the handlers change the rows in
 * `world` in place and send the news through `service.live` or `service.push`. Changing and
 * deleting go through `changeableAgentOf`, while reading and stopping use the plain lookup and so
 * accept the guide too. `addAgent` is exported, so other code can create agents with the same
 * defaults.
 */
import { z } from 'zod';
import { runInfo } from '../agents/run';
import type { Call } from '../http/call';
import { forbidden } from '../http/errors';
import { del, get, post, put, type Route } from '../http/route';
import type { AgentRow } from '../world/types';
import { humanView } from './orgs';
import { requireRuntimeAck } from './runtime-ack';
import { newTriggers, ownTriggers, triggerFields } from './triggers';

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);

/** Returns the request's agent. Refuses the guide, which nobody can change. */
function changeableAgentOf(call: Call): AgentRow {
  const agent = agentOf(call);
  if (agent.kind === 'guide') throw forbidden('guide_locked', 'Zavi cannot be edited or deleted.');
  return agent;
}

/**
 * Leaves `org_id` and `lang` out of what clients receive. The copy is shallow, so nested values
 * such as `triggers` are still those of the stored row.
 */
const view = ({ org_id: _org, lang: _lang, ...agent }: AgentRow) => agent;

/** The fields of an agent that people may set. Requests with other fields are refused. */
const fields = z.strictObject({
  name: z.string().trim().min(1).max(80),
  slug: z.string().regex(/^[\p{L}\d-]+$/u),
  job: z.string().nullable(),
  description: z.string().nullable(),
  instructions: z.string().nullable(),
  when_to_use: z.string().nullable(),
  runtime: z.enum(['zavi', 'claude_code', 'codex']),
  model: z.string().nullable(),
  avatar_color: z.string().nullable(),
  color: z.string().nullable(),
  icon: z.string().nullable(),
  voice: z.string().nullable(),
  is_active: z.boolean(),
  environment_access: z.boolean(),
  desktop_access: z.boolean(),
  os_access: z.enum(['off', 'view', 'control']),
  os_device_id: z.string().nullable(),
  device_access: z.array(z.string()),
  self_edit: z.boolean(),
  triggers: z.array(triggerFields),
});

/**
 * Matches what `POST /agents` accepts: a name and a slug are required, and `addAgent` supplies the
 * rest or leaves it unset.
 */
type NewAgent = Partial<z.output<typeof fields>> & { name: string; slug: string };

export function addAgent({ world, user, lang, service }: Call, org: string | null, input: NewAgent) {
  // Comes before the row is stored, so a refusal here leaves no agent behind.
  requireRuntimeAck(world, org, input.runtime);
  // The order decides who wins: `input` overrides the defaults above it, but not the values below
  // it. With `os_access: 'view'` and no `runtime`, the agent gets 'view' and 'zavi'. A key that is
  // present but undefined would also replace its default.
  const agent: AgentRow = {
    is_active: true,
    runtime: 'zavi',
    os_access: 'off',
    mailboxes: [],
    ...input,
    triggers: newTriggers(world, input.triggers),
    id: world.id('agent'),
    status: { state: 'idle', current_activity: null },
    org_id: org,
    owner_id: user.id,
    lang,
  };
  world.agents.set(agent.id, agent);
  service.live.toHome(agent, 'agent.created', view(agent));
  return view(agent);
}

export const agentRoutes: Route[] = [
  get('/bolm/agents', (call) => call.world.agentsOf(call.user.id, call.org).map(view)),
  post('/agents', (call) =>
    addAgent(call, call.org, call.body(fields.partial().required({ name: true, slug: true }))),
  ),
  get('/agents/:agent', (call) => view(agentOf(call))),
  put('/agents/:agent', (call) => {
    const agent = changeableAgentOf(call);
    // Triggers are taken out because they must pass through `newTriggers` and be merged below.
    // `Object.assign` would overwrite the agent's own ones.
    const { triggers, ...change } = call.body(fields.partial());
    requireRuntimeAck(call.world, agent.org_id, change.runtime);
    // Edits the stored row itself, so the map needs no update. Fields that the request left out
    // keep their values.
    Object.assign(agent, change);
    // Replaces the triggers that people have created, but keeps those that the agent created itself.
    if (triggers) agent.triggers = [...newTriggers(call.world, triggers), ...ownTriggers(agent)];
    // Checks the merged row rather than `change`, so this also applies when the request doesn't
    // mention `is_active`.
    if (!agent.is_active) call.service.agents.stop(agent.id);
    call.service.agents.status(agent, agent.is_active ? 'idle' : 'sleeping');
    call.service.live.toHome(agent, 'agent.updated', { agent_id: agent.id, is_active: agent.is_active });
    return view(agent);
  }),
  del('/agents/:agent', (call) => {
    const agent = changeableAgentOf(call);
    call.service.agents.stop(agent.id);
    call.world.agents.delete(agent.id);
    call.service.live.toHome(agent, 'agent.deleted', { agent_id: agent.id });
    // Loops over a copy because channels are removed on the way. A direct conversation disappears
    // with its agent, while other channels only lose the member.
    for (const channel of [...call.world.channels.values()]) {
      if (!channel.members.some((member) => member.id === agent.id)) continue;
      if (channel.kind === 'dm') call.world.removeChannel(channel.id);
      else channel.members = channel.members.filter((member) => member.id !== agent.id);
    }
  }),
  post('/bolm/agents/:agent/stop', (call) => {
    call.service.agents.stop(agentOf(call).id);
    return { ok: true };
  }),
  get('/bolm/agents/:agent/activity', (call) => {
    const agent = agentOf(call);
    const { limit, before, kind } = call.query(
      z.object({
        limit: z.coerce.number().int().min(1).max(100).default(30),
        before: z.string().optional(),
        kind: z.enum(['failed', 'modules', 'schedule']).optional(),
      }),
    );
    // One test for each `kind` of the query. 'modules' covers two sources.
    const fits = {
      failed: (run: { status: string }) => run.status === 'failed',
      modules: (run: { source?: string }) => run.source === 'module_event' || run.source === 'polling',
      schedule: (run: { source?: string }) => run.source === 'schedule',
    };
    // Filters before cutting to `limit`, so a page is only short when nothing more fits. `before`
    // is exclusive: passing the last run's `started_at` continues after it. Times are compared as
    // strings, which needs one common ISO format. Runs without a start time sort last.
    return [...call.world.runs.values()]
      .filter((run) => run.agent_id === agent.id && (!kind || fits[kind](run)))
      .filter((run) => !before || (run.started_at ?? '') < before)
      .sort((a, b) => ((a.started_at ?? '') < (b.started_at ?? '') ? 1 : -1))
      .slice(0, limit)
      .map(runInfo);
  }),
  put('/bolm/humans/me', (call) => {
    const change = call.body(
      z
        .strictObject({
          handle: z.string().regex(/^[\p{L}\d-]{2,40}$/u),
          gender: z.string().nullable(),
          timezone: z.string(),
        })
        .partial(),
    );
    Object.assign(call.user, change);
    const human = humanView(call.user);
    // Tells every context of the person about the change. Where there is no org, the event is
    // addressed to the person instead.
    for (const org of call.service.reads.contexts(call.user.id)) {
      call.service.push('human.updated', human, { org, user: org ? undefined : call.user.id });
    }
    return { human };
  }),
];
