import type { Agent, AgentMailbox } from '@/store/records';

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
