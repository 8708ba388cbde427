/*
 * Records that an organisation agrees to external runtimes, and lets other code insist on that
 * agreement. The state is the single field `runtimeAck` on the organisation: confirming sets it,
 * deleting clears it, and `requireRuntimeAck` tests it. All three routes answer with the same
 * view.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { ServiceError } from '../http/errors';
import { del, get, post, type Route } from '../http/route';
import type { World } from '../world/world';
import { managed, orgOf } from './orgs';

const VERSION = 2;

function ackView(call: Call) {
  const org = orgOf(call);
  const { runtimeAck } = org;
  const user = call.world.users.get(runtimeAck?.userId ?? '');
  // If the person who confirmed can't be found any more, `acknowledged_by` is null, but the
  // agreement still counts.
  return {
    can_acknowledge: org.members.get(call.user.id) !== 'member',
    acknowledged: runtimeAck !== undefined,
    acknowledged_at: runtimeAck?.at ?? null,
    acknowledged_by: user ? { name: `${user.firstName} ${user.lastName}`, email: user.email } : null,
    version: VERSION,
    text: {
      de: 'Wir wissen, dass Inhalte dabei an den Anbieter der Laufzeit gehen und dessen Bedingungen gelten.',
      en: 'We know that contents go to the provider of the runtime, whose terms apply.',
    },
  };
}

/** Refuses an external runtime for an agent until its organisation has agreed to such runtimes. */
export function requireRuntimeAck(world: World, orgId: string | null, runtime: string | undefined): void {
  // Agents without an organisation, a missing runtime and `zavi` need no agreement. An unknown
  // organisation counts as one that hasn't agreed.
  if (!orgId || !runtime || runtime === 'zavi' || world.orgs.get(orgId)?.runtimeAck) return;
  throw new ServiceError(
    409,
    'runtime_ack_required',
    'An owner or admin has to confirm this runtime for the organization first.',
    { runtime },
  );
}

export const runtimeAckRoutes: Route[] = [
  get('/orgs/:org/runtime-ack', ackView),
  post('/orgs/:org/runtime-ack', (call) => {
    const { version } = call.body(z.object({ version: z.number() }));
    // The client names the version of the text it showed. If that isn't the current one, nothing
    // is recorded, so nobody agrees to a text they haven't seen.
    if (version !== VERSION) throw new ServiceError(409, 'runtime_ack_version', 'The text has changed.');
    managed(call).runtimeAck = { userId: call.user.id, at: call.world.now() };
    return ackView(call);
  }),
  del('/orgs/:org/runtime-ack', (call) => {
    managed(call).runtimeAck = undefined;
    return ackView(call);
  }),
];
