import type { BolmConfig } from '@shared/bolm-bridge';
import { requestEarly, requestHeaders } from '@/lib/api/early-responses';
import { AGENTS, CHANNELS, EMAIL_STATUS, HUMANS, messagesPath, ORGS, PROFILE } from '@/lib/api/start-paths';
import { contextKey, readStoredContext } from '@/store/place/context';
import { keepLastPerson, readLastPerson, readLastView } from '@/store/place/saved-views';

/**
 * Sends the first requests of the session while the code that needs their responses is still loading. They assume that
 * the last context and conversation open again. If others open instead, the wrong responses are dropped.
 */
export function sendStartRequests({ apiBase, token }: Pick<BolmConfig, 'apiBase' | 'token'>): void {
  if (!token) {
    keepLastPerson(null);
    return;
  }
  const ask = (path: string, org?: string) => requestEarly(apiBase + path, requestHeaders(token, org));
  for (const path of [EMAIL_STATUS, PROFILE, ORGS]) ask(path);

  const person = readLastPerson();
  const context = person ? readStoredContext(person) : undefined;
  if (!person || context === undefined) return;
  const org = contextKey(context);
  for (const path of [CHANNELS, AGENTS, HUMANS]) ask(path, org);
  const channel = readLastView(person, org)?.channelId;
  if (channel) ask(messagesPath(channel), org);
}
