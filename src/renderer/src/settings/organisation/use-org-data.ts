import { useState } from 'react';
import type { OrgDetail, OrgMember } from '@/lib/records/people';
import { reloadOrgs } from '@/store/session/org-list';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** Loads an organisation's record and its members. If reloading fails, the earlier data stays. */
export function useOrgSettingsData(orgId: string) {
  const [org, setOrg] = useState<OrgDetail | null>(null);
  const [members, setMembers] = useState<readonly OrgMember[] | null>(null);
  const [errors, setErrors] = useState<{ org?: unknown; members?: unknown }>({});

  const { load } = useLoad(orgId, async (isLatest) => {
    const api = getApi();
    if (!api) return;
    setErrors({});
    // The person's role decides what they can do here, and others may have changed it.
    const role = reloadOrgs();
    const [record, list] = await Promise.allSettled([api.getOrg(orgId), api.listOrgMembers(orgId)]);
    if (!isLatest()) return;
    if (record.status === 'fulfilled') setOrg(record.value);
    if (list.status === 'fulfilled') setMembers(list.value);
    setErrors({
      org: record.status === 'rejected' ? record.reason : undefined,
      members: list.status === 'rejected' ? list.reason : undefined,
    });
    await role;
  });

  return { org, setOrg, members, loadErr: errors.org, membersErr: errors.members, load };
}
