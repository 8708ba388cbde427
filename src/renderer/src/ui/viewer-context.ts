/*
 * Combines the profile's user id, the organisation role and the known agents into one memoised
 * object, whose identity stays the same until one of them changes.
 */
import { useMemo } from 'react';
import type { ViewerContext } from '@/rules/message-rules';
import { useStore } from '@/store/state';
import { useKnownAgents } from './known-agents';
import { useOrgRole } from './org-role';

export function useViewerContext(): ViewerContext {
  const userId = useStore((state) => state.profile?.user.id ?? null);
  const { orgId, role } = useOrgRole();
  const { byId } = useKnownAgents();
  return useMemo(
    () => ({ userId, orgId, role, ownsAgent: (agentId) => byId.has(agentId) }),
    [userId, orgId, role, byId],
  );
}
