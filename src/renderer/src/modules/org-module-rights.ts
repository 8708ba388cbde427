import { useStore } from '@/store/state';
import { useOrgRole } from '@/ui/org-role';

/** What the person may decide about modules where they work; `orgId` is null in the personal context. */
export function useOrgModuleRights() {
  const { orgId, role, canAdmin } = useOrgRole();
  const orgName = useStore(({ orgs }) => orgs.find((org) => org.id === orgId)?.name ?? '');
  return { orgId, orgName, role, canManage: orgId !== null && canAdmin };
}
