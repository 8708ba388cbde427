/*
 * Manages the mailboxes of an agent through the service: listing, saving, testing and deleting
 * them, and fetching suggested server settings. Readers built from small shared parts check the
 * answers before callers see them as typed values. There are two sets of routes, one for a single
 * mailbox per agent and one that addresses mailboxes by id. Listing tries the second and falls
 * back to the first, and its `legacy` flag tells the caller which one answered.
 */
import { flag, number, oneOf, or, orNull, type Reader, record, text } from '@/lib/readers/reader';
import { throwUnlessGone, toApiError } from './api-error';
import { path } from './path';
import { listOf, member, within } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

export type MailTls = 'ssl' | 'starttls';

export interface MailServers {
  imap_host: string;
  imap_port: number;
  imap_tls: MailTls;
  smtp_host: string;
  smtp_port: number;
  smtp_tls: MailTls;
}

export interface MailboxBody extends MailServers {
  address: string;
  display_name: string | null;
  username: string;
  send_mode: 'send' | 'draft';
  /** Only set if the person has entered one. */
  password?: string;
}

interface MailboxPart {
  ok: boolean;
  /** The error message of the mail server. */
  error?: string | null;
}

/**
 * The result for receiving and for sending, reported separately so that the failing server can be
 * identified.
 */
export interface MailboxTest {
  ok: boolean;
  imap: MailboxPart;
  smtp: MailboxPart;
}

interface MailProvider {
  id: string;
  name: string;
}

export interface Mailbox extends MailServers {
  /** Empty if the service supports only one mailbox per agent. */
  id: string;
  address: string;
  display_name?: string | null;
  username: string;
  has_password?: boolean;
  send_mode: 'send' | 'draft';
  state?: string;
  last_error?: string | null;
  provider?: MailProvider | null;
  /** Only present in the response to saving the mailbox. */
  test?: MailboxTest | null;
}

export interface MailboxList {
  mailboxes: Mailbox[];
  /** Whether the service supports only one mailbox per agent. */
  legacy: boolean;
}

/** The mail server settings that the service suggests for an address. */
export interface MailPreset extends MailServers {
  provider?: MailProvider | null;
  /** How the settings were found: "mx", "autoconfig", "guess" or another way. */
  source?: string;
  help_url?: string | null;
  hint?: string | null;
  app_password?: boolean;
  /** Whether the provider discourages signing in with a password. */
  oauth_warning?: boolean;
}

const tls = oneOf<MailTls>('ssl', 'starttls');
/**
 * Spread into the mailbox reader and used whole by the preset reader, so a change here affects
 * both. All six settings are required in each.
 */
const SERVERS = {
  imap_host: text,
  imap_port: number,
  imap_tls: tls,
  smtp_host: text,
  smtp_port: number,
  smtp_tls: tls,
};

const readProvider = record<MailProvider>({ id: text, name: text }, {});
/**
 * A part that can't be read counts as failed, so it never passes for a success and the result of
 * the other server is kept.
 */
const readPart = or<MailboxPart>(record<MailboxPart>({ ok: flag }, { error: orNull(text) }), { ok: false });
const readTest: Reader<MailboxTest> = record<MailboxTest>({ ok: flag, imap: readPart, smtp: readPart }, {});

/**
 * The first group of fields is required, the second optional. A field added to the first group
 * makes answers without it unreadable.
 */
const readMailbox: Reader<Mailbox> = record<Mailbox>(
  { ...SERVERS, id: text, address: text, username: text, send_mode: oneOf('draft', 'send') },
  {
    display_name: orNull(text),
    has_password: flag,
    state: text,
    last_error: orNull(text),
    provider: orNull(readProvider),
    test: orNull(readTest),
  },
);

const readPreset = record<MailPreset>(SERVERS, {
  provider: orNull(readProvider),
  source: text,
  help_url: orNull(text),
  hint: orNull(text),
  app_password: flag,
  oauth_warning: flag,
});

/**
 * Saving answers with the mailbox under a `mailbox` key, unlike the test routes, whose result is
 * read directly. Shared by the put, create and update calls.
 */
const saved = within('mailbox', readMailbox);

export const mailboxEndpoints = (api: Transport) => {
  // Kept out of the returned object, because only the fallback of listMailboxes needs it.
  const getMailbox = async (agent: string): Promise<Mailbox | null> => {
    const answer = await api.req('GET', path`/bolm/agents/${agent}/mailbox`);
    // Turns an undefined result into null, which listMailboxes then reports as an empty list.
    return readMailbox(member(answer, 'mailbox')) ?? null;
  };
  return {
    // Needs no mailbox id, as the agent has just one on this route.
    putMailbox: (agent: string, settings: MailboxBody) =>
      api.read(saved, 'PUT', path`/bolm/agents/${agent}/mailbox`, settings, LONG_TIMEOUT),
    deleteMailbox: async (agent: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/agents/${agent}/mailbox`);
    },
    testMailbox: (agent: string, settings: MailboxBody) =>
      api.read(readTest, 'POST', path`/bolm/agents/${agent}/mailbox/test`, settings, LONG_TIMEOUT),

    listMailboxes: async (agent: string): Promise<MailboxList> => {
      try {
        const answer = await api.req('GET', path`/bolm/agents/${agent}/mailboxes`);
        return { mailboxes: listOf(answer, 'mailboxes', readMailbox), legacy: false };
      } catch (error) {
        // Only a missing route or resource leads to the fallback. Other errors, such as a failed
        // connection, must not make the service look like a legacy one.
        if (!toApiError(error).isMissing) throw error;
        // An error from this second request isn't caught, so it reaches the caller.
        const mailbox = await getMailbox(agent);
        // The single mailbox is wrapped in a list, so callers handle both kinds of service alike.
        return { mailboxes: mailbox ? [mailbox] : [], legacy: true };
      }
    },
    createMailbox: (agent: string, settings: MailboxBody) =>
      api.read(saved, 'POST', path`/bolm/agents/${agent}/mailboxes`, settings, LONG_TIMEOUT),
    updateMailbox: (agent: string, mailbox: string, settings: MailboxBody) =>
      api.read(saved, 'PATCH', path`/bolm/agents/${agent}/mailboxes/${mailbox}`, settings, LONG_TIMEOUT),
    deleteMailboxById: async (agent: string, mailbox: string): Promise<void> => {
      // Errors pass through throwUnlessGone here, whereas deleteMailbox hands each one to its
      // caller.
      await api.req('DELETE', path`/bolm/agents/${agent}/mailboxes/${mailbox}`).catch(throwUnlessGone);
    },
    // Tests the settings passed in, which may differ from the saved ones, against an existing
    // mailbox.
    testMailboxById: (agent: string, mailbox: string, settings: MailboxBody) =>
      api.read(
        readTest,
        'POST',
        path`/bolm/agents/${agent}/mailboxes/${mailbox}/test`,
        settings,
        LONG_TIMEOUT,
      ),

    /** Tests the settings of a mailbox that isn't saved yet. */
    testMailboxRaw: (settings: MailboxBody) =>
      api.read(readTest, 'POST', '/bolm/mail/test', settings, LONG_TIMEOUT),
    // The address is encoded because it goes into the query: a plus sign becomes %2B, which would
    // otherwise often be read as a space.
    mailPresets: (address: string) =>
      api.read(readPreset, 'GET', `/bolm/mail/presets?address=${encodeURIComponent(address)}`),
  };
};
