import type { SetupAction } from '@/lib/records/setup';

export type SetupActionEffect =
  { kind: 'reload_agents' | 'reload_channels' | 'reload_orgs' } | { kind: 'switch_org'; orgId: string };

/** Returns what must be reloaded or switched after a setup step has been completed. */
export function setupActionEffects(previous: SetupAction | null, next: SetupAction): SetupActionEffect[] {
  if (next.state !== 'done' || previous?.state === 'done') return [];
  switch (next.type) {
    case 'create_agent':
      return [{ kind: 'reload_agents' }, { kind: 'reload_channels' }];
    case 'create_channel':
      return [{ kind: 'reload_channels' }];
    case 'connect_mailbox':
      return [{ kind: 'reload_agents' }];
    case 'create_org': {
      const orgId = next.result?.org_id;
      const moves = typeof orgId === 'string' && next.result?.switch_context !== false;
      return [{ kind: 'reload_orgs' }, ...(moves ? [{ kind: 'switch_org' as const, orgId }] : [])];
    }
    default:
      return [];
  }
}
