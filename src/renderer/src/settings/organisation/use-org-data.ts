import { useCallback, useEffect, useRef, useState } from 'react';
import type { OrgDetail, OrgMember } from '@/lib/records/people';
import { getApi } from '@/store/state';

/** An organisation's record and its members. What was loaded before stays when a reload fails. */
export function useOrgSettingsData(orgId: string) {
  const [org, setOrg] = useState<OrgDetail | null>(null);
  const [members, setMembers] = useState<readonly OrgMember[] | null>(null);
  const [errors, setErrors] = useState<{ org?: unknown; members?: unknown }>({});
  const lastLoad = useRef(0);

  const load = useCallback(async () => {
    const api = getApi();
    if (!api) return;
    const number = ++lastLoad.current;
    setErrors({});
    const [record, list] = await Promise.allSettled([api.getOrg(orgId), api.listOrgMembers(orgId)]);
    if (number !== lastLoad.current) return;
    if (record.status === 'fulfilled') setOrg(record.value);
    if (list.status === 'fulfilled') setMembers(list.value);
    setErrors({
      org: record.status === 'rejected' ? record.reason : undefined,
      members: list.status === 'rejected' ? list.reason : undefined,
    });
  }, [orgId]);
  useEffect(() => {
    void load();
    return () => {
      lastLoad.current += 1;
    };
  }, [load]);

  return { org, setOrg, members, loadErr: errors.org, membersErr: errors.members, load };
}
