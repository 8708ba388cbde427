/*
 * Reloads the organisation list or changes one entry in place; a reload that fails or is overtaken
 * by a new `loadGeneration` leaves the list alone.
 */
import type { Org } from '@/lib/records/people';
import { counters, getApi, setState } from '../state';

export async function reloadOrgs(): Promise<void> {
  const generation = counters.loadGeneration;
  const orgs = await getApi()
    ?.listOrgs()
    .catch(() => null);
  if (orgs && generation === counters.loadGeneration) setState({ orgs });
}

export const patchOrg = (orgId: string, fields: Partial<Org>): void =>
  setState(({ orgs }) => ({ orgs: orgs.map((org) => (org.id === orgId ? { ...org, ...fields } : org)) }));
