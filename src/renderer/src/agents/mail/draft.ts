import type { Mailbox, MailboxBody, MailPreset, MailServers, MailTls } from '@/lib/api/mailboxes';
import { changedFields, changedKeys, conflictingKeys, rebaseEdits } from '@/ui/save/patch-form';

/** The values of the mailbox form, as the inputs hold them. */
export interface MailboxDraft {
  address: string;
  password: string;
  display_name: string;
  imap_host: string;
  imap_port: string;
  imap_tls: MailTls;
  smtp_host: string;
  smtp_port: string;
  smtp_tls: MailTls;
  username: string;
  send_mode: 'send' | 'draft';
}

const NO_SERVERS = {
  imap_host: '',
  imap_port: '993',
  imap_tls: 'ssl',
  smtp_host: '',
  smtp_port: '465',
  smtp_tls: 'ssl',
} as const;

export const MAILBOX_DRAFT_DEFAULTS: Readonly<MailboxDraft> = {
  address: '',
  password: '',
  display_name: '',
  ...NO_SERVERS,
  username: '',
  send_mode: 'draft',
};

const serverFields = (servers: MailServers | MailboxDraft) => ({
  imap_host: servers.imap_host,
  imap_port: String(servers.imap_port),
  imap_tls: servers.imap_tls,
  smtp_host: servers.smtp_host,
  smtp_port: String(servers.smtp_port),
  smtp_tls: servers.smtp_tls,
});

export const draftFromMailbox = (mailbox: Mailbox): MailboxDraft => ({
  ...serverFields(mailbox),
  address: mailbox.address,
  password: '',
  display_name: mailbox.display_name ?? '',
  username: mailbox.username,
  send_mode: mailbox.send_mode,
});

export const draftAddress = ({ address }: MailboxDraft): string => address.trim().toLowerCase();

export const mailboxPayload = (draft: MailboxDraft): MailboxBody => ({
  address: draftAddress(draft),
  display_name: draft.display_name.trim() || null,
  imap_host: draft.imap_host.trim(),
  imap_port: Number(draft.imap_port) || 993,
  imap_tls: draft.imap_tls,
  smtp_host: draft.smtp_host.trim(),
  smtp_port: Number(draft.smtp_port) || 465,
  smtp_tls: draft.smtp_tls,
  username: draft.username.trim() || draftAddress(draft),
  send_mode: draft.send_mode,
  // Don't trim the password: spaces may be part of it.
  ...(draft.password && { password: draft.password }),
});

/** Returns a text that is equal for drafts that would be stored alike. It doesn't contain the password itself. */
export const mailboxDraftKey = (draft: MailboxDraft): string =>
  JSON.stringify({ ...mailboxPayload(draft), password: draft.password && '•' });

/** Groups the fields that can be changed independently. Address, servers, user name and password belong together. */
const partsOf = ({ display_name, send_mode, ...account }: MailboxDraft) => ({
  display_name,
  send_mode,
  account,
});

/** Applies the changes between `before` and `draft` to `now`, the mailbox as it is stored now. */
export function rebaseDraft(before: MailboxDraft, draft: MailboxDraft, now: MailboxDraft): MailboxDraft {
  const { account, ...others } = rebaseEdits(partsOf(before), partsOf(draft), partsOf(now));
  return { ...account, ...others };
}

/** Returns whether the changes between `before` and `draft` would overwrite changes that others have made in `now`. */
export function hasDraftConflict(before: MailboxDraft, draft: MailboxDraft, now: MailboxDraft): boolean {
  const edits = changedFields(partsOf(before), partsOf(draft));
  return conflictingKeys(partsOf(before), edits, partsOf(now)).length > 0;
}

export const MAILBOX_ADDRESS_PATTERN = /^[^@\s<>"',;]+@[a-z\d-]+(\.[a-z\d-]+)+$/i;

export const isValidPort = (port: string): boolean =>
  /^\d{1,5}$/.test(port) && Number(port) > 0 && Number(port) < 65_536;

/** Returns whether the person must enter a password. A stored one is only valid for its own address. */
export const needsPassword = (draft: MailboxDraft, mailbox: Mailbox | null): boolean =>
  !(mailbox?.has_password && draftAddress(draft) === mailbox.address);

/** Returns whether the form is valid. It counts as valid until an address is entered. */
export function isDraftValid(draft: MailboxDraft, mailbox: Mailbox | null): boolean {
  if (!draftAddress(draft)) return true;
  return (
    MAILBOX_ADDRESS_PATTERN.test(draftAddress(draft)) &&
    draft.imap_host.trim() !== '' &&
    draft.smtp_host.trim() !== '' &&
    isValidPort(draft.imap_port) &&
    isValidPort(draft.smtp_port) &&
    (draft.password !== '' || !needsPassword(draft, mailbox))
  );
}

const domainOf = (address: string) => address.trim().toLowerCase().split('@')[1];

export const isSameDomain = (one: string, other: string): boolean => domainOf(one) === domainOf(other);

/**
 * Removes the servers when the address changes to another provider: they must not get the new mailbox's password.
 * If the address is back at the stored provider, restores its servers.
 */
export function withServersFor(draft: MailboxDraft, address: string, stored: MailboxDraft): MailboxDraft {
  if (isSameDomain(draft.address, address)) return draft;
  return { ...draft, ...(isSameDomain(stored.address, address) ? serverFields(stored) : NO_SERVERS) };
}

/** Returns whether the draft has the servers of the preset. */
export const hasPreset = (draft: MailboxDraft, preset: MailPreset): boolean =>
  changedKeys(draft, serverFields(preset)).length === 0;

/** Applies a change to the draft. The user name follows the address until the person enters another one. */
export function changeDraft(draft: MailboxDraft, change: Partial<MailboxDraft>): MailboxDraft {
  const follows =
    change.address !== undefined && (!draft.username || draft.username === draft.address.trim());
  return { ...draft, ...(follows && { username: change.address!.trim() }), ...change };
}

export function withPreset(draft: MailboxDraft, preset: MailPreset): MailboxDraft {
  return { ...draft, ...serverFields(preset), username: draft.username || draft.address.trim() };
}
