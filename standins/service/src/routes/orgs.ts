/*
 * Creates, shows, changes and deletes organisations, lets invited people join, and provides the
 * guards that the other routes share. The guards build on each other: `orgOf` wants membership,
 * `managed` and `owned` call it and then want a higher role. Each returns the organisation or
 * throws, so a route can use the result directly. Roles are in `org.members`, and `currentOrg` on
 * a user says which organisation the person works in.
 */
import { z } from 'zod';
import { addGuide } from '../demo/guide';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, patch, post, type Route } from '../http/route';
import type { OrgRow, User } from '../world/types';

/**
 * Shows an organisation from one user's side: the role is that user's, and `can_manage` is true
 * for admins and owners, in line with `managed`.
 */
function orgView(org: OrgRow, user: User) {
  const role = org.members.get(user.id) ?? 'member';
  const { id, name, slug, avatar_url } = org;
  return { id, name, slug, avatar_url, role, can_manage: role !== 'member' };
}

export function orgOf(call: Call): OrgRow {
  const org = call.world.orgs.get(call.param('org'));
  // An unknown organisation and one the caller doesn't belong to give the same 404, so outsiders
  // can't find out which ids exist.
  if (!org?.members.has(call.user.id)) throw notFound('Organization not found');
  return org;
}

export function managed(call: Call): OrgRow {
  const org = orgOf(call);
  // `orgOf` has already ruled out outsiders, so excluding plain members leaves admins and the
  // owner.
  if (org.members.get(call.user.id) === 'member') {
    throw new ServiceError(403, 'admin_required', 'Only admins of this organization can do that.');
  }
  return org;
}

export function owned(call: Call): OrgRow {
  const org = orgOf(call);
  if (org.members.get(call.user.id) !== 'owner') {
    throw new ServiceError(403, 'owner_required', 'Only the owner of this organization can do that.');
  }
  return org;
}

/**
 * Makes the caller the owner, so a new organisation has one from the start. It throws before
 * storing anything if another organisation has the same slug.
 */
export function addOrg({ world, user, lang }: Call, name: string, slug: string): OrgRow {
  if ([...world.orgs.values()].some((org) => org.slug === slug)) {
    throw new ServiceError(409, 'slug_taken', 'This short name is taken.');
  }
  const id = world.id('org');
  const org: OrgRow = { id, name, slug, avatar_url: null, lang, members: new Map([[user.id, 'owner']]) };
  world.orgs.set(id, org);
  // Called once the organisation is in the world, so the guide's `org_id` refers to something that
  // exists.
  addGuide(world, { org_id: id, owner_id: user.id }, lang);
  return org;
}

export const orgRoutes: Route[] = [
  get('/orgs', (call) =>
    [...call.world.orgs.values()]
      .filter((org) => org.members.has(call.user.id))
      .map((org) => orgView(org, call.user)),
  ),
  post('/orgs', (call) => {
    // A slug has 3 to 40 lowercase letters, digits or hyphens: `my-team` passes, `ab` is too short
    // and `My-team` has a capital.
    const { name, slug } = call.body(
      z.object({ name: z.string().trim().min(1), slug: z.string().regex(/^[a-z0-9-]{3,40}$/) }),
    );
    return orgView(addOrg(call, name, slug), call.user);
  }),
  get(
    '/orgs/invitations/info',
    (call) => {
      const { token } = call.query(z.object({ token: z.string() }));
      const invitation = call.world.invitations.get(token);
      if (!invitation) throw notFound('Invitation not found');
      const org = call.world.orgs.get(invitation.org_id);
      const existing = call.world.userByEmail(invitation.email);
      // Takes the internal organisation id out of the answer; the other fields are shown along
      // with the organisation's name.
      const { org_id: _org, ...shown } = invitation;
      // Depends on `userByEmail` returning null for no match; undefined would count as an existing
      // user.
      return { ...shown, org_name: org?.name, user_exists: existing !== null };
    },
    'public',
  ),
  post('/orgs/invitations/accept', (call) => {
    const { token } = call.body(z.object({ token: z.string() }));
    const invitation = call.world.invitations.get(token);
    const org = call.world.orgs.get(invitation?.org_id ?? '');
    if (!invitation || !org) throw notFound('Invitation not found');
    // Returns a reply and doesn't throw, because the refusals carry extra fields, such as the
    // invited address, beside the code and the text.
    const refuse = (status: number, code: string, extra: object) =>
      Reply.json(status, { code, detail: 'This invitation can’t be accepted.', ...extra });
    // Checked before the status, so a person with another address doesn't learn whether the
    // invitation is still open.
    if (invitation.email !== call.user.email) {
      return refuse(403, 'email_mismatch', { invited_email: invitation.email });
    }
    // Has to precede the next check, which would answer an expired invitation with 409 as well.
    if (invitation.status === 'expired') return refuse(410, 'expired', {});
    if (invitation.status !== 'pending') return refuse(409, 'not_pending', { status: invitation.status });
    // Uses up the invitation: a second attempt gets the 409 `not_pending` with the status
    // `accepted`.
    invitation.status = 'accepted';
    org.members.set(call.user.id, invitation.role);
    // New members join every channel of the organisation whose kind is `channel`; other kinds stay
    // as they are. `removeFrom` in `members.ts` takes people out again.
    for (const channel of call.world.channels.values()) {
      if (channel.org_id === org.id && channel.kind === 'channel') {
        channel.members.push({ type: 'user', id: call.user.id });
      }
    }
    return { org_id: org.id };
  }),
  post('/orgs/leave-context', (call) => {
    call.user.currentOrg = null;
  }),
  post('/orgs/:org/switch', (call) => {
    // `orgOf` makes sure that only members can switch to an organisation.
    call.user.currentOrg = orgOf(call).id;
  }),
  get('/orgs/:org', (call) => orgView(orgOf(call), call.user)),
  patch('/orgs/:org', (call) => {
    // Both fields may be missing, and a missing one stays unchanged in the assignment below. A
    // null `avatar_url` is a value and clears the picture.
    const change = call.body(
      z.object({ name: z.string().trim().min(1), avatar_url: z.string().nullable() }).partial(),
    );
    Object.assign(managed(call), change);
  }),
  del('/orgs/:org', (call) => {
    const org = owned(call);
    const { world } = call;
    // Everything that refers to the organisation goes first and the organisation itself last, so
    // no user is left in a context that is gone.
    for (const user of world.users.values()) if (user.currentOrg === org.id) user.currentOrg = null;
    for (const [id, channel] of world.channels) if (channel.org_id === org.id) world.removeChannel(id);
    // Deleting the current entry while looping over a Map is allowed and skips none of the others.
    for (const [id, agent] of world.agents) if (agent.org_id === org.id) world.agents.delete(id);
    world.orgs.delete(org.id);
  }),
  get('/orgs/:org/legal', (call) => {
    // Called for its check alone: plain members and outsiders don't get past it.
    managed(call);
    const url = `${call.origin}/legal/dpa?lang=${call.lang}`;
    // `effective_from` is counted from the moment of the call, so version 4 stays 30 days ahead
    // and version 3 remains the one that applies.
    return {
      dpa: {
        version: 4,
        in_force: false,
        effective_from: new Date(Date.now() + 30 * 24 * 3_600_000).toISOString(),
        applies_version: 3,
        since: '2026-01-12',
        changelog: {
          de: 'Neu ist ein Rechenzentrum in Frankfurt.',
          en: 'It adds a data centre in Frankfurt.',
        },
        url,
        signed_copy_email: 'legal@zavi.example',
      },
    };
  }),
  get('/bolm/humans', (call) => {
    const { world, org, user } = call;
    // Without an organisation the list holds just the caller.
    const ids = org ? [...(world.orgs.get(org)?.members.keys() ?? [])] : [user.id];
    // `flatMap` drops ids without a user, because the empty array adds nothing.
    return { humans: ids.flatMap((id) => world.users.get(id) ?? []).map(humanView) };
  }),
];

/**
 * Defined below the routes that use it, which works because they read it only when a request comes
 * in, after the module has loaded. `trim` removes the space that an empty first or last name would
 * leave.
 */
export const humanView = (user: User) => ({
  user_id: user.id,
  name: `${user.firstName} ${user.lastName}`.trim(),
  handle: user.handle,
  gender: user.gender,
  timezone: user.timezone,
  avatar_url: null,
});
