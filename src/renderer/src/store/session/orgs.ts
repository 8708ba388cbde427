import { ApiError, toApiError } from '@/lib/api/api-error';
import { emitPageEvent } from '@/lib/page-events';
import type { Org } from '@/lib/records/people';
import { slugify } from '@/lib/slug';
import { leaveColumnForm } from '@/store/place/column-form';
import { contextKey, rememberContext } from '@/store/place/context';
import { awaitPlace } from '@/store/place/late-places';
import { removeLastView } from '@/store/place/saved-views';
import { getApi, getState, setState } from '../state';
import { reloadOrgs } from './org-list';
import { emptyWorkspace, loadWorkspace } from './workspace';

const SLUG_ATTEMPTS = 4;
const SLUG_TAKEN = 409;

const ignore = () => {};

/** Reports the new context to the service. Requests don't depend on this, because each one names its context. */
const announceContext = async (orgId: string | null): Promise<void> =>
  (orgId === null ? getApi()?.leaveOrgContext() : getApi()?.switchOrg(orgId))?.catch(ignore);

/** Switches to the context and loads its workspace. Never throws: `loadError` stores a failure. */
async function enterContext(orgId: string | null, announced: 'before' | 'meanwhile'): Promise<void> {
  setState({ switchingTo: contextKey(orgId) });
  emptyWorkspace();
  try {
    rememberContext(orgId);
    const telling = announceContext(orgId);
    if (announced === 'before') await telling;
    await loadWorkspace();
  } catch (failure) {
    setState({ loadError: toApiError(failure) });
  } finally {
    setState({ switchingTo: null });
  }
}

/** If the agent column has unsaved edits, this resolves immediately and the switch waits for the person's decision. */
export async function switchContext(orgId: string | null): Promise<void> {
  const { contextOrgId, switchingTo } = getState();
  if (orgId === contextOrgId || switchingTo !== null) return;
  const entering: Promise<void>[] = [];
  leaveColumnForm(() => entering.push(enterContext(orgId, 'meanwhile')));
  await entering[0];
}

/** Called after the person has left or deleted the organisation. */
export async function dropOrgContext(orgId: string): Promise<void> {
  const userId = getState().profile?.user.id;
  if (userId) removeLastView(userId, contextKey(orgId));
  if (getState().contextOrgId === orgId) await enterContext(null, 'before');
  else await reloadOrgs();
}

const randomSuffix = () => {
  const signs = 'abcdefghijklmnopqrstuvwxyz0123456789';
  return Array.from({ length: 4 }, () => signs[Math.floor(Math.random() * signs.length)]).join('');
};

/** The organisation whose creation last failed without a refusal. The service may still have created it. */
let lost: { name: string; slug: string } | null = null;

async function findLost(name: string): Promise<Org | undefined> {
  if (lost?.name !== name) return undefined;
  const { slug } = lost;
  const orgs = await getApi()!.listOrgs();
  lost = null;
  return orgs.find((org) => org.slug === slug);
}

/** Creates the organisation. Slugs are unique across the service, so a taken one gets a random suffix. */
async function createWithFreeSlug(name: string): Promise<Org> {
  const slug = slugify(name) || 'org';
  const base = slug.length < 3 ? `${slug}-org` : slug;
  for (let attempt = 1; ; attempt++) {
    const free = attempt === 1 ? base : `${base.slice(0, 26)}-${randomSuffix()}`;
    try {
      return await getApi()!.createOrg({ name, slug: free });
    } catch (failure) {
      if (!toApiError(failure).refused) lost = { name, slug: free };
      const taken = failure instanceof ApiError && failure.status === SLUG_TAKEN;
      if (!taken || attempt === SLUG_ATTEMPTS) throw failure;
    }
  }
}

/**
 * Creates an organisation and switches to it, unless the person has turned to something else. Failures after the
 * creation are ignored, because the person would otherwise try again and create a second one.
 */
export async function createOrganization(name: string, logoUrl?: string | null): Promise<Org> {
  const isAwaited = awaitPlace();
  const org = (await findLost(name.trim())) ?? (await createWithFreeSlug(name.trim()));
  if (logoUrl) await getApi()!.updateOrg(org.id, { avatar_url: logoUrl }).catch(ignore);
  await reloadOrgs();
  if (isAwaited()) await enterContext(org.id, 'before');
  else emitPageEvent('bolm-org-ready', org);
  return org;
}
