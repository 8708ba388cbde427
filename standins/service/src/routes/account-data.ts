/*
 * Defines the routes for exporting a person's data and for deleting the account. Exports sit
 * newest first on the user, and listing them is what moves the newest one towards `ready`. The
 * deletion check and the deletion both build on `ownedOrgs`, so they agree on which organisations
 * stand in the way. Downloads are public routes that answer with a short demo text.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { ServiceError } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';

const DAY = 24 * 3_600_000;

/** Returns the organisations that the person owns, with the number of other members. */
function ownedOrgs({ world, user }: Call) {
  // The owner is among the members, so an organisation with three members has two others.
  return [...world.orgs.values()]
    .filter((org) => org.members.get(user.id) === 'owner')
    .map((org) => ({ org, others: org.members.size - 1 }));
}

const archive = (name: string) =>
  new Reply(200, `Demo data of ${name}\n`, 'text/plain', {
    'content-disposition': `attachment; filename="${name}.txt"`,
  });

export const accountDataRoutes: Route[] = [
  get('/account/exports', ({ user }) => {
    // A new export is `pending`; the first listing returns it as `running`, the second as `ready`.
    const steps = { pending: 'running', running: 'ready' } as const;
    const [latest] = user.exports;
    // Each request moves the latest export one step forward.
    if (latest && latest.status !== 'ready') latest.status = steps[latest.status];
    return { exports: user.exports };
  }),
  post('/account/exports', (call) => {
    const { user, world } = call;
    // New exports go to the front, so index 0 is the one that the listing advances. Until it is
    // ready, another request gets a 429.
    if (user.exports[0] && user.exports[0].status !== 'ready') {
      throw new ServiceError(429, 'too_many_exports', 'There is an export already.');
    }
    const id = world.id('export');
    const record = {
      id,
      status: 'pending' as const,
      created_at: world.now(),
      expires_at: new Date(Date.now() + 7 * DAY).toISOString(),
      size_bytes: 18_874_368,
      download_url: `${call.origin}/account/exports/${id}/download`,
    };
    user.exports.unshift(record);
    return record;
  }),
  get('/account/exports/:id/download', () => archive('export'), 'public'),
  post('/account/workspace-archive/link', (call) => {
    const { org_id } = call.body(z.object({ org_id: z.string() }));
    if (org_id === 'personal') throw new ServiceError(404, 'no_workspace', 'No workspace yet.');
    return { url: `${call.origin}/account/workspace-archive/${org_id}` };
  }),
  get('/account/workspace-archive/:org', () => archive('workshop'), 'public'),
  get('/account/deletion-check', (call) => {
    const owned = ownedOrgs(call);
    // Only owned organisations with other members block the deletion; those without are reported
    // as deleted along with the account.
    const blockers = owned.filter(({ others }) => others > 0);
    return {
      email: call.user.email,
      can_delete: blockers.length === 0,
      blockers: blockers.map(({ org, others }) => ({
        org_id: org.id,
        org_name: org.name,
        member_count: others + 1,
      })),
      orgs_deleted_with_account: owned
        .filter(({ others }) => others === 0)
        .map(({ org }) => ({ org_name: org.name })),
    };
  }),
  del('/auth/user/account', (call) => {
    const { user, world, service } = call;
    const { confirm_email } = call.body(z.object({ confirm_email: z.string() }));
    if (confirm_email.trim().toLowerCase() !== user.email) {
      throw new ServiceError(400, 'confirm_mismatch', 'This is not your address.');
    }
    const owned = ownedOrgs(call);
    // Checked again here because a client can send this request without asking for the deletion
    // check. It precedes the first deletion, so a refusal changes nothing.
    if (owned.some(({ others }) => others > 0)) {
      throw new ServiceError(409, 'sole_owner', 'Hand over your organizations first.');
    }
    // Goes first, so the next loop only visits organisations that the person doesn't own.
    for (const { org } of owned) world.orgs.delete(org.id);
    for (const org of world.orgs.values()) org.members.delete(user.id);
    service.accounts.signOutEverywhere(user);
    world.users.delete(user.id);
  }),
];
