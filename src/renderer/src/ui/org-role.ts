/*
 * Ranks and labels the roles in an organisation, and derives from the store which role the person
 * has.
 */
import type { OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';

export const ROLE_RANK: Readonly<Record<OrgRole, number>> = { owner: 3, admin: 2, member: 1 };

export const roleLabel = (role: OrgRole | null | undefined): string =>
  translate(`org.role.${role === 'owner' || role === 'admin' ? role : 'member'}`);

/** Returns the person's role in the `named` organisation, or else in the current one. */
export function useOrgRole(named?: string) {
  const orgId = useStore((state) => named ?? state.contextOrgId);
  const role = useStore(({ orgs, profile }) => {
    const current = named ? undefined : profile?.current_org;
    // The profile's role only stands in when no organisation is named. A named one that isn't in
    // `orgs` gives `null`, and with it neither admin nor owner rights.
    return orgs.find((org) => org.id === orgId)?.role ?? current?.role ?? null;
  });
  return { orgId, role, canAdmin: role !== null && ROLE_RANK[role] >= 2, isOwner: role === 'owner' };
}
