import type { Mailbox } from '@/lib/api/mailboxes';
import type { Agent, AgentMailbox } from '@/lib/records/agents';

export interface MailboxReport {
  mailboxes?: AgentMailbox[] | null;
  /** From services that know one mailbox per agent. */
  mailbox?: AgentMailbox | null;
}

/** The two fields by which an agent's record tells its mailboxes. */
export function mailboxFields({
  mailboxes,
  mailbox,
}: MailboxReport): Required<Pick<Agent, 'mailbox' | 'mailboxes'>> {
  const list = Array.isArray(mailboxes) ? mailboxes : mailbox ? [mailbox] : [];
  return { mailbox: list[0] ?? null, mailboxes: list };
}

/** What an agent's record tells of a mailbox: how it is, not how it is set up. */
export function mailboxSummary(mailbox: Mailbox): AgentMailbox {
  const { imap_host, imap_port, imap_tls, smtp_host, smtp_port, smtp_tls, ...rest } = mailbox;
  const { username, has_password, provider, test, last_error = null, ...summary } = rest;
  return { ...summary, last_error };
}
