import { member } from './answers';
import { path } from './path';
import { PATIENTLY } from './patience';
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
      await api.req('POST', path`/bolm/mail/drafts/${draft}/send`, undefined, PATIENTLY),
      'draft',
    ),
  discardMailDraft: async (draft: string) =>
    member<MailDraft>(await api.req('POST', path`/bolm/mail/drafts/${draft}/discard`), 'draft'),
});
