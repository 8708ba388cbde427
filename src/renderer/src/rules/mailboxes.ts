import type { Mailbox } from '@/lib/api/mailboxes';
import type { Agent, AgentMailbox } from '@/lib/records/agents';

export interface MailboxReport {
  mailboxes?: AgentMailbox[] | null;
  /** Sent by services that support only one mailbox per agent. */
  mailbox?: AgentMailbox | null;
}

/** Returns both mailbox fields of an agent's record, whichever of them the service sent. */
export function mailboxFields({
  mailboxes,
  mailbox,
}: MailboxReport): Required<Pick<Agent, 'mailbox' | 'mailboxes'>> {
  const list = Array.isArray(mailboxes) ? mailboxes : mailbox ? [mailbox] : [];
  return { mailbox: list[0] ?? null, mailboxes: list };
}

/** Returns the part of a mailbox that an agent's record holds: its state, but not its server settings. */
export function mailboxSummary(mailbox: Mailbox): AgentMailbox {
  const { imap_host, imap_port, imap_tls, smtp_host, smtp_port, smtp_tls, ...rest } = mailbox;
  const { username, has_password, provider, test, last_error = null, ...summary } = rest;
  return { ...summary, last_error };
}
