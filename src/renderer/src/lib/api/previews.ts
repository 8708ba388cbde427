/*
 * Offers the requests for previews: listing, opening, sharing, restarting, stopping and deleting
 * them. Previews and shares pass through readers, and addresses to be opened pass through
 * readAddress, which lets nothing but HTTP and HTTPS through. Deleting a preview and revoking a
 * share both hand their errors to throwUnlessGone.
 */
import { readPreview, readPreviewShare } from '@/lib/readers/previews';
import { exactly } from '@/lib/readers/reader';
import type { Preview } from '@/lib/records/previews';
import { throwUnlessGone } from './api-error';
import { path } from './path';
import { member, shownListOf, within } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

export type ShareLifetime = '1h' | '24h' | '7d';

/**
 * Both periods are optional, because an answer without a usable number still gives a valid list.
 */
export interface PreviewList {
  previews: Preview[];
  idle_minutes?: number;
  archive_days?: number;
}

/** Only accepts HTTP addresses. Nothing else may be opened or embedded. */
const readAddress = (url: unknown) =>
  typeof url === 'string' && /^https?:\/\//i.test(url) ? url : undefined;

export const previewEndpoints = (api: Transport) => ({
  listPreviews: async (): Promise<PreviewList> => {
    // The answer is kept whole because the list and the two periods stand side by side in it. A
    // period that isn't a number becomes undefined and doesn't affect the previews.
    const answer = await api.req('GET', '/bolm/previews');
    return {
      previews: shownListOf(answer, 'previews', readPreview),
      idle_minutes: exactly('number')(member(answer, 'idle_minutes')),
      archive_days: exactly('number')(member(answer, 'archive_days')),
    };
  },
  getPreview: async (preview: string) => api.read(readPreview, 'GET', path`/bolm/previews/${preview}`),
  /** Returns an address that opens the preview for this person. */
  openPreview: async (preview: string) =>
    api.read(within('url', readAddress), 'POST', path`/bolm/previews/${preview}/open`),
  // The host is one encoded path component, while the target goes into the body, where it may
  // contain slashes and a query.
  openPreviewByHost: async (host: string, target: string) =>
    api.read(within('url', readAddress), 'POST', path`/bolm/previews/host/${host}/open`, { to: target }),
  sharePreview: async (preview: string, lifetime: ShareLifetime) =>
    api.read(readPreviewShare, 'POST', path`/bolm/previews/${preview}/shares`, { expires_in: lifetime }),
  revokePreviewShare: async (preview: string, share: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/previews/${preview}/shares/${share}`).catch(throwUnlessGone);
  },
  /** Returns whether the service has restored the preview. If not, it has passed the request on to the agent. */
  restartPreview: async (preview: string) => {
    const answer = await api.req('POST', path`/bolm/previews/${preview}/restart`, undefined, LONG_TIMEOUT);
    // A missing field counts as false, so a caller doesn't take the preview for restored unless
    // the answer says so.
    return { restored: Boolean(member(answer, 'restored')) };
  },
  stopPreview: async (preview: string) =>
    api.read(within('preview', readPreview), 'POST', path`/bolm/previews/${preview}/stop`),
  deletePreview: async (preview: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/previews/${preview}`).catch(throwUnlessGone);
  },
});
