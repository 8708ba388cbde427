import { ApiError, toApiError } from '@/lib/api/api-error';
import { tellNews } from '@/lib/live-news';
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

/** Tells the service as well; this client names its context in every request, whatever the service keeps. */
const announceContext = async (orgId: string | null): Promise<void> =>
  (orgId === null ? getApi()?.leaveOrgContext() : getApi()?.switchOrg(orgId))?.catch(ignore);

/** The whole workspace belongs to the context and is loaded anew. Never fails: the view shows `loadError`. */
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

/** Over at once when a form has to be left first: the switch then follows the person's answer. */
export async function switchContext(orgId: string | null): Promise<void> {
  const { contextOrgId, switchingTo } = getState();
  if (orgId === contextOrgId || switchingTo !== null) return;
  const entering: Promise<void>[] = [];
  leaveColumnForm(() => entering.push(enterContext(orgId, 'meanwhile')));
  await entering[0];
}

/** The person left or deleted the organisation. */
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

/** A try that got no answer: the service may have made the organisation all the same. */
let lost: { name: string; slug: string } | null = null;

async function findLost(name: string): Promise<Org | undefined> {
  if (lost?.name !== name) return undefined;
  const { slug } = lost;
  const orgs = await getApi()!.listOrgs();
  lost = null;
  return orgs.find((org) => org.slug === slug);
}

/** Slugs are unique among all organisations: a taken one gets a random end. */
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
 * Leads there, unless the person has turned to something else meanwhile. Fails only when there is no new organisation:
 * whatever goes wrong afterwards must not invite a second try.
 */
export async function createOrganization(name: string, logoUrl?: string | null): Promise<Org> {
  const isAwaited = awaitPlace();
  const org = (await findLost(name.trim())) ?? (await createWithFreeSlug(name.trim()));
  if (logoUrl) await getApi()!.updateOrg(org.id, { avatar_url: logoUrl }).catch(ignore);
  await reloadOrgs();
  if (isAwaited()) await enterContext(org.id, 'before');
  else tellNews('bolm-org-ready', org);
  return org;
}
