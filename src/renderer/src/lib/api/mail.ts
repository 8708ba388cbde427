import type { MailboxBody, MailboxTest, MailPreset, SshProvider, SshRepo } from './agent-access';
import { listOf, member } from './answers';
import { path } from './path';
import type { Transport } from './transport';

export interface MailDraft {
  id: string;
  /** `reply` answers a received mail; anything else is a new one. */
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
  /** For a mailbox that isn't stored yet. */
  testMailboxRaw: (settings: MailboxBody) => api.req<MailboxTest>('POST', '/bolm/mail/test', settings),
  mailPresets: (address: string) =>
    api.req<MailPreset>('GET', `/bolm/mail/presets?address=${encodeURIComponent(address)}`),
  sendMailDraft: async (draft: string) =>
    member<MailDraft>(await api.req('POST', path`/bolm/mail/drafts/${draft}/send`), 'draft'),
  discardMailDraft: async (draft: string) =>
    member<MailDraft>(await api.req('POST', path`/bolm/mail/drafts/${draft}/discard`), 'draft'),

  listSshRepos: async (provider: SshProvider, search = '') => {
    const wanted = search.trim();
    const found = wanted ? `&q=${encodeURIComponent(wanted)}` : '';
    return listOf<SshRepo>(await api.req('GET', `/bolm/ssh/repos?provider=${provider}${found}`), 'repos');
  },
});
