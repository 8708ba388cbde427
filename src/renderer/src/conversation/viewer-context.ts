/*
 * Combines the user, the organization role and the known agents into one memoized object, which
 * keeps its identity until one of those inputs changes, so dependents don't recompute needlessly.
 */
import { useMemo } from 'react';
import { useOrgRole } from '@/settings/org-role';
import { useStore } from '@/store/state';
import { useKnownAgents } from './known-agents';
import type { ViewerContext } from './message-rules';

export function useViewerContext(): ViewerContext {
  const userId = useStore((state) => state.profile?.user.id ?? null);
  const { orgId, role } = useOrgRole();
  const { byId } = useKnownAgents();
  return useMemo(
    () => ({ userId, orgId, role, ownsAgent: (agentId) => byId.has(agentId) }),
    [userId, orgId, role, byId],
  );
}
