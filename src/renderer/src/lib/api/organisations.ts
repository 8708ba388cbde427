/*
 * Offers the requests for organisations: switching between them, managing members and invitations,
 * legal texts, the acknowledgement for runtimes, and the modules of an organisation.
 * Organisations, members, invitations and the DPA pass through readers, whereas the other answers
 * are returned as they arrive. Most methods are async so that an invalid id, for which path
 * throws, arrives as a rejected promise like a failed request.
 */
import { readOrg, readOrgDetail, readOrgDpa, readOrgInvitation, readOrgMember } from '@/lib/readers/people';
import type { OrgRole } from '@/lib/records/people';
import { currentLang } from '@/lib/texts/translate';
import { throwUnlessGone } from './api-error';
import { path } from './path';
import { within } from './responses';
import { ORGS } from './start-paths';
import type { Transport } from './transport';

/** The confirmation that an organisation has to give before its agents may run on external AI accounts. */
export interface RuntimeAck {
  can_acknowledge: boolean;
  acknowledged: boolean;
  acknowledged_at: string | null;
  acknowledged_by: { name: string; email: string } | null;
  /** An opaque value that is sent back unchanged. */
  version: unknown;
  /**
   * Either language can be absent, so code that shows the text needs a fallback.
   */
  text: { de?: string; en?: string };
}

export const organisationEndpoints = (api: Transport) => ({
  listOrgs: () => api.readList(readOrg, 'GET', ORGS),
  // Returns nothing about the organisation switched to; data loaded earlier isn't touched here, so
  // renewing it is up to the caller.
  switchOrg: async (org: string): Promise<void> => {
    await api.req('POST', path`/orgs/${org}/switch`);
  },
  leaveOrgContext: async (): Promise<void> => {
    await api.req('POST', '/orgs/leave-context');
  },
  createOrg: (org: { name: string; slug: string }) => api.read(readOrg, 'POST', ORGS, org),
  getOrg: async (org: string) => api.read(readOrgDetail, 'GET', path`/orgs/${org}`),
  updateOrg: async (org: string, patch: { name?: string; avatar_url?: string | null }): Promise<void> => {
    await api.req('PATCH', path`/orgs/${org}`, patch);
  },
  deleteOrg: async (org: string): Promise<void> => {
    // Deletions in this object share this catch, so that something already gone can count as
    // deleted while other errors still reach the caller.
    await api.req('DELETE', path`/orgs/${org}`).catch(throwUnlessGone);
  },
  // The answer has no declared shape, so the caller has to check it before using it.
  orgDeletionCheck: async (org: string) => api.req('GET', path`/orgs/${org}/deletion-check`),

  listOrgMembers: async (org: string) => api.readList(readOrgMember, 'GET', path`/orgs/${org}/members`),
  setOrgMemberRole: async (org: string, user: string, role: OrgRole): Promise<void> => {
    await api.req('PATCH', path`/orgs/${org}/members/${user}/role`, { role });
  },
  // Both ids are encoded separately, so a slash in one of them can't shift the other to a
  // different place in the path.
  removeOrgMember: async (org: string, user: string): Promise<void> => {
    await api.req('DELETE', path`/orgs/${org}/members/${user}`).catch(throwUnlessGone);
  },
  listOrgInvitations: async (org: string) =>
    api.readList(readOrgInvitation, 'GET', path`/orgs/${org}/invitations`),
  inviteOrgMember: async (org: string, email: string, role: OrgRole): Promise<void> => {
    await api.req('POST', path`/orgs/${org}/invitations`, { email, role });
  },
  revokeOrgInvitation: async (org: string, invitation: string): Promise<void> => {
    await api.req('DELETE', path`/orgs/${org}/invitations/${invitation}`).catch(throwUnlessGone);
  },
  // The token travels in the body, so it doesn't become part of the request's address.
  acceptInvitation: (token: string) =>
    api.req<{ org_id?: string }>('POST', '/orgs/invitations/accept', { token }),

  // The inner template encodes the id, and the outer one is an ordinary string that only adds the
  // query.
  getOrgDpa: async (org: string) =>
    api.read(within('dpa', readOrgDpa), 'GET', `${path`/orgs/${org}/legal`}?lang=${currentLang()}`),
  getRuntimeAck: async (org: string) => api.req<RuntimeAck>('GET', path`/orgs/${org}/runtime-ack`),
  // Takes the version from an earlier RuntimeAck, which ties the acknowledgement to the text that
  // was shown. Like reading and revoking, it returns the resulting state, so no second request is
  // needed.
  acknowledgeRuntimes: async (org: string, version: unknown) =>
    api.req<RuntimeAck>('POST', path`/orgs/${org}/runtime-ack`, { version }),
  revokeRuntimeAck: async (org: string) => api.req<RuntimeAck>('DELETE', path`/orgs/${org}/runtime-ack`),

  listOrgModules: async (org: string) => api.req('GET', path`/orgs/${org}/modules`),
  activateOrgModule: async (org: string, module: string, privacyHash?: string | null): Promise<void> => {
    // Null and an empty hash both lead to a request without a body, not to one with an empty
    // field.
    const body = privacyHash ? { privacy_hash: privacyHash } : undefined;
    await api.req('POST', path`/orgs/${org}/modules/${module}/activate`, body);
  },
  deactivateOrgModule: async (org: string, module: string): Promise<void> => {
    await api.req('POST', path`/orgs/${org}/modules/${module}/deactivate`);
  },
});
