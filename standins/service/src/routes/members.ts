/*
 * Manages who belongs to an organisation: members, their roles and open invitations. The guards
 * `orgOf`, `managed` and `owned` find the organisation and check the caller's role in one step,
 * throwing if it isn't enough. Roles live in `org.members`, one per user id. Invitations live in
 * one map for all organisations, keyed by a secret, while the routes here find them by id.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';
import type { Invitation, OrgRow } from '../world/types';
import { managed, orgOf, owned } from './orgs';

/**
 * In milliseconds: 7 × 24 × 3,600,000 = 604,800,000.
 */
const WEEK = 7 * 24 * 3_600_000;

const memberOf = (org: OrgRow, userId: string) => {
  const role = org.members.get(userId);
  if (!role) throw notFound('Member not found');
  return role;
};

function invitationOf(call: Call): Invitation {
  const org = managed(call);
  // The map's keys are secrets, not ids, so the id has to be searched among the values.
  const found = [...call.world.invitations.values()].find(({ id }) => id === call.param('invitation'));
  // One check covers an unknown id, where `found` is undefined, and an invitation of another
  // organisation. Both give the same 404, so a caller can't learn that a foreign invitation
  // exists.
  if (found?.org_id !== org.id) throw notFound('Invitation not found');
  return found;
}

/** Removes a person from an organisation and from all its channels. */
function removeFrom(call: Call, org: OrgRow, userId: string) {
  // Channels keep member lists of their own, so deleting the role alone would leave the person in
  // them.
  org.members.delete(userId);
  for (const channel of call.world.channels.values()) {
    if (channel.org_id === org.id) channel.members = channel.members.filter(({ id }) => id !== userId);
  }
  const user = call.world.users.get(userId);
  // Only a person who is in this organisation at the moment loses the context; a different current
  // organisation stays.
  if (user?.currentOrg === org.id) user.currentOrg = null;
}

export const memberRoutes: Route[] = [
  get('/orgs/:org/members', (call) =>
    [...orgOf(call).members].map(([id, role], n) => {
      // Relies on each id in `members` having a user in the world.
      const user = call.world.users.get(id)!;
      // `joined_at` is derived from the position: index 0 gives day 3 of the first month, index 1
      // day 5 of the second.
      return {
        user_id: id,
        email: user.email,
        first_name: user.firstName,
        last_name: user.lastName,
        role,
        avatar_url: null,
        joined_at: new Date(Date.UTC(2026, n, 3 + 2 * n)).toISOString(),
      };
    }),
  ),
  patch('/orgs/:org/members/:user/role', (call) => {
    const org = owned(call);
    const user = call.param('user');
    const { role } = call.body(z.object({ role: z.enum(['owner', 'admin', 'member']) }));
    // An owner's role can't be changed directly, not even by the owner. As the caller is the
    // owner, `user` is somebody else from here on.
    if (memberOf(org, user) === 'owner') {
      throw new ServiceError(409, 'owner_fixed', 'Hand over the ownership first.');
    }
    // Ownership moves and is not shared: if A makes B the owner, A becomes admin and B owner,
    // which leaves one owner.
    if (role === 'owner') org.members.set(call.user.id, 'admin');
    org.members.set(user, role);
  }),
  del('/orgs/:org/members/:user', (call) => {
    const org = orgOf(call);
    const user = call.param('user');
    const role = memberOf(org, user);
    if (role === 'owner') throw new ServiceError(409, 'owner_fixed', 'Hand over the ownership first.');
    // Leaving needs no further right. Removing an admin takes the owner, and removing a plain
    // member takes an admin or the owner. The guard is called just for its throw.
    if (user !== call.user.id) (role === 'admin' ? owned : managed)(call);
    removeFrom(call, org, user);
  }),
  get('/orgs/:org/invitations', (call) => {
    const org = managed(call);
    return [...call.world.invitations.values()].filter(({ org_id }) => org_id === org.id);
  }),
  post('/orgs/:org/invitations', (call) => {
    const input = call.body(z.object({ email: z.email(), role: z.enum(['admin', 'member']) }));
    // Inviting an admin takes the owner, just like removing one.
    const org = input.role === 'admin' ? owned(call) : managed(call);
    const { world } = call;
    if (org.members.has(world.userByEmail(input.email)?.id ?? '')) {
      throw new ServiceError(409, 'already_member', 'This person is a member.');
    }
    // Only pending invitations block a new one; after a revoked or accepted one, the same address
    // can be invited again.
    const isOpen = (one: Invitation) => one.org_id === org.id && one.status === 'pending';
    if ([...world.invitations.values()].some((one) => isOpen(one) && one.email === input.email)) {
      throw new ServiceError(409, 'invitation_pending', 'There is an invitation already.');
    }
    const invitation: Invitation = {
      ...input,
      id: world.id('inv'),
      org_id: org.id,
      invited_by: `${call.user.firstName} ${call.user.lastName}`,
      status: 'pending',
      expires_at: new Date(Date.now() + WEEK).toISOString(),
    };
    // The key is the token by which the invitation is accepted in `orgs.ts`. The answer holds the
    // id but not this key.
    world.invitations.set(world.secret(), invitation);
    return invitation;
  }),
  del('/orgs/:org/invitations/:invitation', (call) => {
    // The entry stays in the map, so a later attempt to accept it is answered with its status, not
    // with a 404.
    invitationOf(call).status = 'revoked';
  }),
];
