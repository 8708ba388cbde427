import { translate } from '@/lib/texts/translate';
import type { OrgRole } from '@/store/records';
import { useStore } from '@/store/state';

export const ROLE_RANK: Readonly<Record<OrgRole, number>> = { owner: 3, admin: 2, member: 1 };

export const roleLabel = (role: OrgRole | null | undefined): string =>
  translate(`org.role.${role === 'owner' || role === 'admin' ? role : 'member'}`);

/** What the person may do in the organisation they work in. */
export function useOrgRole() {
  const orgId = useStore((state) => state.contextOrgId);
  const role = useStore(
    ({ orgs, profile }) => orgs.find((org) => org.id === orgId)?.role ?? profile?.current_org?.role ?? null,
  );
  return { orgId, role, canAdmin: role !== null && ROLE_RANK[role] >= 2, isOwner: role === 'owner' };
}
