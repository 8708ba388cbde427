/*
 * Handles the cards on which a person accepts or dismisses a suggested setup step. A card is a
 * message whose `meta` holds the action, so each change goes through `updateMeta`. On acceptance,
 * `carryOut` creates agents, channels and organisations directly. For the other types it returns
 * null, and `flowOf` names the screen to open. The card then stays pending until the client calls
 * `/complete`.
 */
import { z } from 'zod';
import type { SetupAction, SetupFlow } from '@/lib/records/setup';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { get, post, type Route } from '../http/route';
import type { Message } from '../world/types';
import { addAgent } from './agents';
import { addChannel } from './channels';
import { addOrg } from './orgs';

/**
 * The cast checks nothing. It relies on `messageOf` having confirmed that `meta` is a setup
 * action.
 */
const actionOf = (message: Message) => message.meta as unknown as SetupAction;

function messageOf(call: Call): Message {
  const message = call.world.message(call.param('action'), call.user.id);
  if (message.meta?.kind !== 'setup_action') throw notFound('This card no longer exists.');
  return message;
}

function change(call: Call, message: Message, patch: Partial<SetupAction>): SetupAction {
  return actionOf(call.service.talk.updateMeta(message, patch as Message['meta'] & object));
}

/**
 * Each run of characters other than letters and digits becomes one hyphen, and letters outside
 * ASCII stay: `Team Büro 2` becomes `team-büro-2`.
 */
const slugOf = (name: string) => name.toLowerCase().replace(/[^\p{L}\d]+/gu, '-');

/** Carries out a step that the service can do itself. Returns null if the client has to show a screen for it. */
function carryOut(call: Call, { type, params = {} }: SetupAction): SetupAction['result'] {
  // The parameters have unknown types, so each becomes a string here, and null becomes an empty
  // one.
  const texts = Object.fromEntries(Object.entries(params).map(([key, value]) => [key, String(value ?? '')]));
  // The defaults apply only to missing keys. Without `instructions` an agent gets its `job` text
  // instead, but instructions that were sent empty stay empty.
  const { name = '', job = '', instructions = job, description = '' } = texts;
  const home = { org_id: call.org, owner_id: call.user.id };
  switch (type) {
    case 'create_agent':
      return {
        name,
        agent_id: addAgent(call, home.org_id, { name, slug: slugOf(name), job, instructions }).id,
      };
    case 'create_channel': {
      // The person who accepts the card is the channel's only member at first.
      const members = [{ type: 'user' as const, id: call.user.id }];
      const channel = addChannel(call, { kind: 'channel', name, topic: description || null, members });
      return { name, channel_id: channel.id };
    }
    case 'create_org':
      return { name, org_id: addOrg(call, name, slugOf(name)).id };
    default:
      return null;
  }
}

/**
 * Returns null for a type that has no screen, so the client then gets `open: null`.
 */
const flowOf = ({ type, params }: SetupAction, org: string | null): SetupFlow | null => {
  if (type === 'connect_module') {
    return { screen: 'module_connect', org_id: org, module: String(params?.module) };
  }
  if (type === 'connect_runtime') return { screen: 'runtime_connect', runtime: String(params?.runtime) };
  return type === 'enable_privacy' ? { screen: 'privacy_settings', org_id: org } : null;
};

/** Routes for the steps that the guide suggests in its conversation. */
export const setupRoutes: Route[] = [
  get('/bolm/setup/actions/:action', (call) => ({ action: actionOf(messageOf(call)) })),
  post('/bolm/setup/actions/:action/decide', (call) => {
    const message = messageOf(call);
    const { accept, params } = call.body(
      z.object({ accept: z.boolean(), params: z.record(z.string(), z.unknown()).nullish() }),
    );
    const action = actionOf(message);
    // A card can be decided only once, which keeps a second click from creating a second agent.
    // The error carries the action, so the client can show its current state.
    if (action.state !== 'pending') {
      throw new ServiceError(409, 'already_decided', 'This was decided already.', { action });
    }
    const now = call.world.now();
    if (!accept) return { action: change(call, message, { state: 'dismissed', decided_at: now }) };
    // The person's values win over the suggested ones: name A and job B with a sent name C give
    // name C and job B. The type always comes from the stored card.
    const wanted = { ...action, params: { ...action.params, ...params } };
    const result = carryOut(call, wanted);
    // Only `opened_at` is noted and the state stays `pending`, so a person who closes the screen
    // can accept the card again.
    if (!result) {
      const open = flowOf(action, call.org);
      return { action: change(call, message, { opened_at: now }), open };
    }
    const { params: taken } = wanted;
    // This follows `carryOut`, so if creating something fails, the card stays pending and can be
    // tried again.
    const done = change(call, message, {
      state: 'done',
      params: taken,
      result,
      decided_at: now,
      completed_at: now,
    });
    // Only `create_agent` returns the finished step, because clients need the new agent immediately. As in the real
    // service, the other responses still say `running`, although they arrive after the event about the step's end.
    return {
      action: action.type === 'create_agent' ? done : { ...wanted, state: 'running', decided_at: now },
    };
  }),
  post('/bolm/setup/actions/:action/complete', (call) => {
    const message = messageOf(call);
    const action = actionOf(message);
    const { modules } = call.service;
    // For a module, the client's word isn't enough: the card is closed only if the module really
    // shows as connected. The error includes the module's status.
    if (action.type === 'connect_module') {
      const row = modules.row(String(action.params?.module));
      const { connected, status } = modules.view({ user: call.user.id, org: call.org }, row, call.lang);
      if (!connected) throw new ServiceError(409, 'not_verified', 'Not done yet.', { action, status });
    }
    return { action: change(call, message, { state: 'done', completed_at: call.world.now() }) };
  }),
];
