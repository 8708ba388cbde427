/*
 * Sends or discards a mail draft by its id, and returns the draft taken from the service's answer.
 * Sending is given LONG_TIMEOUT, while discarding keeps the default limit. Errors of either
 * request reach the caller.
 */
import { path } from './path';
import { member } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

export interface MailDraft {
  id: string;
  /** `reply` for a reply to a received mail. Any other value means a new mail. */
  kind: string;
  from?: string;
  from_name?: string;
  to: string[];
  cc?: string[];
  subject: string;
  text: string;
  status: 'pending' | 'sending' | 'sent' | 'discarded';
  error?: string | null;
  decided_at?: string | null;
}

export const mailEndpoints = (api: Transport) => ({
  sendMailDraft: async (draft: string) =>
    member<MailDraft>(
      await api.req('POST', path`/bolm/mail/drafts/${draft}/send`, undefined, LONG_TIMEOUT),
      'draft',
    ),
  discardMailDraft: async (draft: string) =>
    member<MailDraft>(await api.req('POST', path`/bolm/mail/drafts/${draft}/discard`), 'draft'),
});
