/*
 * Shows the current organisation's page, remounted for each id so no state carries over, or the
 * list.
 */
import { useOrgRole } from '@/ui/org-role';
import { OrgGeneralPage } from './general-page';
import { OrgListSection } from './org-list';
import './texts';

export function OrgGeneralRoute() {
  const { orgId } = useOrgRole();
  return orgId ? <OrgGeneralPage key={orgId} orgId={orgId} /> : <OrgListSection />;
}
