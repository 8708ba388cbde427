import type { BolmConfig } from '@shared/bolm-bridge';
import { requestEarly, requestHeaders } from '@/lib/api/early-responses';
import { AGENTS, CHANNELS, EMAIL_STATUS, HUMANS, messagesPath, ORGS, PROFILE } from '@/lib/api/start-paths';
import { contextKey, readStoredContext } from '@/store/place/context';
import { keepLastPerson, readLastPerson, readLastView } from '@/store/place/saved-views';

/**
 * Sends the requests of the start while its code is still loading: for the person's account and for the conversation
 * that was last open. If the guess is wrong, only the request is wasted.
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
