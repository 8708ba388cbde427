/*
 * Suggests mail server settings for an address. Known domains come from a fixed table, and for
 * others `presetFor` derives the server names from the domain and marks them as a guess.
 */
import type { MailPreset } from '@/lib/api/mailboxes';

/**
 * Sets the usual ports for connections that are encrypted from the start. An entry that differs
 * must place its own values after the spread, or these would replace them.
 */
const servers = (imap: string, smtp: string): MailPreset => ({
  imap_host: imap,
  imap_port: 993,
  imap_tls: 'ssl',
  smtp_host: smtp,
  smtp_port: 465,
  smtp_tls: 'ssl',
});

const PRESETS: Record<string, MailPreset> = {
  'gmail.com': {
    ...servers('imap.gmail.com', 'smtp.gmail.com'),
    provider: { id: 'gmail', name: 'Gmail' },
    source: 'known',
    app_password: true,
    help_url: 'https://myaccount.google.com/apppasswords',
  },
  'gmx.de': {
    ...servers('imap.gmx.net', 'mail.gmx.net'),
    provider: { id: 'gmx', name: 'GMX' },
    source: 'known',
  },
  'outlook.com': {
    ...servers('outlook.office365.com', 'smtp-mail.outlook.com'),
    smtp_port: 587,
    smtp_tls: 'starttls',
    provider: { id: 'outlook', name: 'Outlook.com' },
    source: 'known',
    app_password: true,
    oauth_warning: true,
  },
  'nordlicht.example': {
    ...servers('imap.mailbox.org', 'smtp.mailbox.org'),
    provider: { id: 'mailbox_org', name: 'mailbox.org' },
    source: 'mx',
  },
};

/**
 * For an address at `club.example`, the result is `imap.club.example` and `smtp.club.example`.
 * Without an @, the domain is empty.
 */
export function presetFor(address: string): MailPreset {
  const domain = address.split('@')[1] ?? '';
  return PRESETS[domain] ?? { ...servers(`imap.${domain}`, `smtp.${domain}`), source: 'guess' };
}
