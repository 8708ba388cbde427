import { useStore } from '@/store/state';
import { useOrgRole } from '@/ui/org-role';

/** Returns whether the person may manage the current organisation's modules. `orgId` is null outside organisations. */
export function useOrgModuleRights() {
  const { orgId, role, canAdmin } = useOrgRole();
  const orgName = useStore(({ orgs }) => orgs.find((org) => org.id === orgId)?.name ?? '');
  return { orgId, orgName, role, canManage: orgId !== null && canAdmin };
}
