/** What an agent has of its own: mailboxes, SSH keys and a screen. */

import { listOf, member } from './answers';
import { toApiError } from './api-error';
import { path } from './path';
import type { Transport } from './transport';

type MailTls = 'ssl' | 'starttls';

/**
 * Incoming and outgoing mail have separate hosts, ports and encryption, so one can use `ssl` and
 * the other `starttls`.
 */
interface MailServers {
  imap_host: string;
  imap_port: number;
  imap_tls: MailTls;
  smtp_host: string;
  smtp_port: number;
  smtp_tls: MailTls;
}

/**
 * The form data for saving or testing a mailbox. It can contain a password, whereas `Mailbox` only
 * tells through `has_password` whether there is one.
 */
export interface MailboxBody extends MailServers {
  address: string;
  display_name: string | null;
  username: string;
  send_mode: 'send' | 'draft';
  /** Only when one was entered. */
  password?: string;
}

/**
 * Receiving and sending are reported separately. IMAP can have succeeded while SMTP carries the
 * error, so a view should look at both parts to say what failed.
 */
export interface MailboxTest {
  ok: boolean;
  imap: { ok: boolean; error?: string | null };
  smtp: { ok: boolean; error?: string | null };
}

export interface Mailbox extends MailServers {
  /** Absent where the service knows only one mailbox per agent. */
  id?: string;
  address: string;
  display_name?: string | null;
  username: string;
  has_password?: boolean;
  send_mode: 'send' | 'draft';
  state?: string;
  last_error?: string | null;
  provider?: { id: string; name: string } | null;
  /** Only in the answer to a save. */
  test?: MailboxTest;
}

/**
 * The common result for both kinds of service. `usage` is unknown and can be null, so it has to be
 * checked before use.
 */
export interface MailboxList {
  mailboxes: Mailbox[];
  usage: unknown;
  /** The service knows only one mailbox per agent. */
  legacy?: true;
}

/**
 * Server settings with additional information for filling in a mailbox form. It has no address,
 * user name or password.
 */
export interface MailPreset extends MailServers {
  provider?: { id: string; name: string } | null;
  source?: string;
  help_url?: string | null;
  hint?: string | null;
  app_password?: boolean;
  oauth_warning?: boolean;
}

export type SshProvider = 'github' | 'gitlab';

/**
 * One place where the agent's key is registered. `repo` is optional in the type even for a
 * `deploy_key`, so check it before use.
 */
export interface SshRegistration {
  id: string;
  provider: SshProvider;
  kind: 'account' | 'deploy_key';
  repo?: string | null;
  account?: string | null;
  read_only?: boolean;
  url?: string | null;
}

export interface SshKey {
  public_key: string;
  fingerprint: string;
  created_at: string;
  rotated_at?: string | null;
  registrations: SshRegistration[];
}

/**
 * `ssh_key` is null if there is no key. `providers` may lack an entry for a provider, so test the
 * entry before reading `connected`.
 */
export interface AgentSshKey {
  ssh_key: SshKey | null;
  providers: Partial<Record<SshProvider, { connected: boolean; account?: string | null }>>;
}

/**
 * The union ties the fields to `kind`: a repository and `read_only` are required for a
 * `deploy_key` and not accepted for an `account`.
 */
export type SshRegistrationBody =
  | { provider: SshProvider; kind: 'account' }
  | { provider: SshProvider; kind: 'deploy_key'; repo: string; read_only: boolean };

export interface SshRepo {
  id: string | number;
  full_name: string;
  private: boolean;
  can_manage_keys: boolean;
}

export interface ScreenStatus {
  enabled: boolean;
  running: boolean;
  width: number;
  height: number;
  can_control: boolean;
  memory_used_mb?: number | null;
  memory_limit_mb?: number | null;
}

export interface ScreenTicket {
  url: string;
  can_control: boolean;
}

/**
 * The functions without a mailbox id address the agent's single mailbox under `/mailbox`, those
 * with an id use the list under `/mailboxes`. Which group fits is shown by `legacy` in the result
 * of `listMailboxes`.
 */
export const agentAccessEndpoints = (api: Transport) => {
  // The service wraps a mailbox in a `mailbox` member. It can be absent, which is why `getMailbox`
  // turns a missing value into null.
  const mailboxOf = (answer: unknown) => member<Mailbox>(answer, 'mailbox');
  // Defined outside the returned object because `listMailboxes` also calls it as its fallback.
  const getMailbox = async (agent: string): Promise<Mailbox | null> =>
    mailboxOf(await api.req('GET', path`/bolm/agents/${agent}/mailbox`)) ?? null;

  return {
    getMailbox,
    putMailbox: async (agent: string, settings: MailboxBody) =>
      mailboxOf(await api.req('PUT', path`/bolm/agents/${agent}/mailbox`, settings)),
    deleteMailbox: async (agent: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/agents/${agent}/mailbox`);
    },
    // Sends the settings along, so values can be tested that haven't been saved.
    testMailbox: async (agent: string, settings: MailboxBody) =>
      api.req<MailboxTest>('POST', path`/bolm/agents/${agent}/mailbox/test`, settings),

    // Asks for the list first and falls back to the single mailbox if the service doesn't have
    // that endpoint. Callers get the same shape in both cases.
    listMailboxes: async (agent: string): Promise<MailboxList> => {
      try {
        const answer = await api.req('GET', path`/bolm/agents/${agent}/mailboxes`);
        return { mailboxes: listOf(answer, 'mailboxes'), usage: member<unknown>(answer, 'usage') ?? null };
      } catch (error) {
        // Only a missing endpoint leads to the fallback. If other errors did too, a short outage
        // could look like a service that knows a single mailbox.
        if (!toApiError(error).isMissing) throw error;
        const mailbox = await getMailbox(agent);
        // No mailbox becomes an empty list, not an error. `legacy` distinguishes this result from
        // a real list that happens to have one entry or none.
        return { mailboxes: mailbox ? [mailbox] : [], usage: null, legacy: true };
      }
    },
    createMailbox: async (agent: string, settings: MailboxBody) =>
      mailboxOf(await api.req('POST', path`/bolm/agents/${agent}/mailboxes`, settings)),
    // The patch may contain just some of the fields, so a password needs to be included only when
    // there is one to send.
    updateMailbox: async (agent: string, mailbox: string, patch: Partial<MailboxBody>) =>
      mailboxOf(await api.req('PATCH', path`/bolm/agents/${agent}/mailboxes/${mailbox}`, patch)),
    deleteMailboxById: async (agent: string, mailbox: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/agents/${agent}/mailboxes/${mailbox}`);
    },
    testMailboxById: async (agent: string, mailbox: string, settings: MailboxBody) =>
      api.req<MailboxTest>('POST', path`/bolm/agents/${agent}/mailboxes/${mailbox}/test`, settings),

    getSshKey: async (agent: string) => api.req<AgentSshKey>('GET', path`/bolm/agents/${agent}/ssh-key`),
    // `results` is optional and has one `renewed` flag per entry, so a new key can come back
    // although some entries weren't renewed.
    rotateSshKey: async (agent: string) =>
      api.req<{ ssh_key: SshKey; results?: { renewed: boolean }[] }>(
        'POST',
        path`/bolm/agents/${agent}/ssh-key/rotate`,
      ),
    registerSshKey: async (agent: string, registration: SshRegistrationBody) =>
      api.req<{ ssh_key: SshKey }>('POST', path`/bolm/agents/${agent}/ssh-key/registrations`, registration),
    // With `force`, agent `a1` and registration `r2` lead to
    // `/bolm/agents/a1/ssh-key/registrations/r2?force=true`. Without it, the query is left out
    // altogether instead of being sent as false.
    unregisterSshKey: async (agent: string, registration: string, force = false) => {
      const target = path`/bolm/agents/${agent}/ssh-key/registrations/${registration}`;
      return api.req<{ ssh_key: SshKey }>('DELETE', force ? `${target}?force=true` : target);
    },

    getScreen: async (agent: string) => api.req<ScreenStatus>('GET', path`/bolm/agents/${agent}/screen`),
    // Asks for a new ticket at each call, nothing is kept here. `can_control` in the answer
    // belongs to that ticket.
    screenTicket: async (agent: string) =>
      api.req<ScreenTicket>('POST', path`/bolm/agents/${agent}/screen/ticket`),
    startScreen: async (agent: string) => api.req('POST', path`/bolm/agents/${agent}/screen/start`),
    stopScreen: async (agent: string): Promise<void> => {
      await api.req('POST', path`/bolm/agents/${agent}/screen/stop`);
    },
    deleteScreenProfile: async (agent: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/agents/${agent}/screen/profile`);
    },
  };
};
