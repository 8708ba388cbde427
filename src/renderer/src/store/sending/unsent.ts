import { toApiError } from '@/lib/api/api-error';
import { readStored, writeStored } from '@/lib/page-storage';
import type { Attachment } from '@/lib/records/messages';
import { openSends } from '@/store/conversations/open-sends';
import { contextKey, currentPersonId } from '@/store/place/context';
import { getApi, getState, setState, subscribeStore } from '../state';
import type { PendingSend } from '../types';
import { finishAtQuit } from './finish-at-quit';
import { discardPending } from './sending';

const ENTRIES_MAX = 50;
const CHARS_MAX = 1_000_000;

interface StoredSend extends PendingSend {
  /** `OpenSend.after`, if the service may have stored the message although it failed. */
  after?: string | null;
}

const storageKey = (userId: string) => `bolm.unsent.v1:${userId}`;

/** Removes the local preview, which exists only as long as the page. The file itself is already on the service. */
const withoutPreview = ({ preview_url: _gone, ...attachment }: Attachment): Attachment => attachment;

function write(userId: string, pending: PendingSend[]): void {
  const kept: string[] = [];
  let chars = 0;
  for (const entry of pending.slice(-ENTRIES_MAX).reverse()) {
    const { tempId, attachments } = entry;
    const stored: StoredSend = {
      ...entry,
      ...(attachments && { attachments: attachments.map(withoutPreview) }),
      after: openSends.get(tempId)?.after,
    };
    const text = JSON.stringify(stored);
    chars += text.length;
    if (chars > CHARS_MAX) break;
    kept.unshift(text);
  }
  writeStored(storageKey(userId), kept.length > 0 ? `[${kept.join()}]` : null);
}

function isStoredSend(value: unknown): value is StoredSend {
  const { tempId, channelId, content, attachments = [] } = (value ?? {}) as Partial<StoredSend>;
  return [tempId, channelId, content].every((text) => typeof text === 'string') && Array.isArray(attachments);
}

function read(userId: string): StoredSend[] {
  try {
    const stored: unknown = JSON.parse(readStored(storageKey(userId)) ?? '[]');
    return Array.isArray(stored) ? stored.filter(isStoredSend) : [];
  } catch {
    return [];
  }
}

function restore(userId: string): void {
  const entries = read(userId).map(({ after, ...stored }) => {
    const entry: PendingSend = { ...stored, failed: true };
    if (after !== undefined) openSends.set(entry.tempId, { entry, after });
    return entry;
  });
  if (entries.length > 0) setState(({ pending }) => ({ pending: [...entries, ...pending] }));
}

/**
 * Discards unsent messages of deleted channels, because no view shows them any more. Asks the service first, as the
 * list may lack a channel for other reasons.
 */
function discardOrphans(asked: Set<string>): void {
  const { pending, channels, loading, loadError } = getState();
  if (loading || loadError) return;
  for (const { tempId, orgId, channelId, failed } of pending) {
    if (!failed || asked.has(tempId) || channels.some(({ id }) => id === channelId)) continue;
    const api = getApi();
    if (!api || orgId === undefined || contextKey(orgId) !== api.contextHeaderValue()) continue;
    asked.add(tempId);
    api.listMessages(channelId, { limit: 1 }).catch((failure) => {
      if (toApiError(failure).status === 404) discardPending(tempId);
    });
  }
}

/**
 * Stores each person's unsent messages until they are sent or discarded. The returned function must be called at the
 * end of the session, so that nobody else sees or sends them.
 */
export function keepUnsent(): () => void {
  let owner: string | undefined;
  let written = getState().pending;
  const asked = new Set<string>();
  let sent: (() => void) | null = null;
  const end = subscribeStore(() => {
    const { pending } = getState();
    const userId = currentPersonId();
    if (!userId) return;
    if (owner !== userId) {
      owner = userId;
      return restore(userId);
    }
    discardOrphans(asked);
    if (pending === written) return;
    written = pending;
    write(userId, pending);
    if (pending.some(({ failed }) => !failed)) sent ??= finishAtQuit();
    else {
      sent?.();
      sent = null;
    }
  });
  return () => {
    end();
    sent?.();
    openSends.clear();
  };
}
