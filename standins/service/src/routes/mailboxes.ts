/*
 * Keeps the mailboxes of an agent and simulates the test of their mail servers. Routes that read
 * or change the list reach it through `listOf`, which resolves the agent for the calling user. A
 * write builds a complete row with `rowOf` and gives the whole new list to `keep`, which stores
 * it, refreshes the agent's summary and announces the change. Rows leave for clients through
 * `view`.
 */
import { z } from 'zod';
import type { Mailbox, MailboxTest } from '@/lib/api/mailboxes';
import { mailboxFields, mailboxSummary } from '@/rules/mailboxes';
import { presetFor } from '../demo/mail-providers';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';
import type { MailboxRow } from '../world/types';

const tls = z.enum(['ssl', 'starttls']);
const port = z.number().int().min(1).max(65_535);
/**
 * Unknown keys are refused. An address with capitals is refused too, not converted, so `rowOf` can
 * compare addresses with `===`. The password may be absent, since an edit can keep the stored one.
 */
const settings = z.strictObject({
  address: z.email().lowercase(),
  display_name: z.string().nullable(),
  imap_host: z.string().min(1),
  imap_port: port,
  imap_tls: tls,
  smtp_host: z.string().min(1),
  smtp_port: port,
  smtp_tls: tls,
  username: z.string().min(1),
  send_mode: z.enum(['send', 'draft']),
  password: z.string().min(1).optional(),
});
type Settings = z.output<typeof settings>;

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);
/**
 * An agent without an entry counts as having no mailboxes, so callers can spread or map the result
 * at once.
 */
const listOf = (call: Call) => call.world.mailboxes.get(agentOf(call).id) ?? [];

/** The simulated mail servers accept every password except these. */
const isRefused = (password: string) => /^(wrong|falsch)/i.test(password);
const REFUSAL = '535 5.7.8 Username and Password not accepted.';

/**
 * Gives IMAP and SMTP the same result, because only the password decides. `Wrong1` fails on both,
 * as case is ignored; `my wrong` passes, as the pattern looks at the start only.
 */
function test(password: string): MailboxTest {
  const part = isRefused(password) ? { ok: false, error: REFUSAL } : { ok: true };
  return { ok: part.ok, imap: part, smtp: part };
}

/** Returns a mailbox for clients, which never receive its password. */
const view = ({ password, ...mailbox }: MailboxRow): Mailbox => ({
  ...mailbox,
  has_password: password !== '',
});

function mailboxOf(call: Call): MailboxRow {
  const found = listOf(call).find(({ id }) => id === call.param('mailbox'));
  if (!found) throw notFound('Mailbox not found');
  return found;
}

/**
 * Replaces the agent's whole list, so callers must pass the rows they want to keep as well.
 */
function keep(call: Call, mailboxes: MailboxRow[]) {
  const agent = agentOf(call);
  call.world.mailboxes.set(agent.id, mailboxes);
  // `view` runs before the summary, so the password can't get into the report, which goes onto the
  // agent and into the live event.
  const report = mailboxFields({ mailboxes: mailboxes.map((mailbox) => mailboxSummary(view(mailbox))) });
  Object.assign(agent, report);
  call.service.live.toHome(agent, 'agent.mailbox', { agent_id: agent.id, ...report });
}

/**
 * Builds a row without storing it, for new mailboxes and for edits. It throws before anything has
 * changed when the address or the password won't do.
 */
function rowOf(call: Call, id: string, { password, ...input }: Settings, stored = ''): MailboxRow {
  // Addresses are unique across the mailboxes of all agents. The id check lets an edited mailbox
  // keep its own address.
  const taken = [...call.world.mailboxes.values()].flat();
  if (taken.some((mailbox) => mailbox.address === input.address && mailbox.id !== id)) {
    throw new ServiceError(409, 'address_taken', `${input.address} belongs to another agent already.`);
  }
  // An edit without a password falls back on the stored one. A new mailbox has none to fall back
  // on and ends in the 400 below.
  const secret = password ?? stored;
  if (!secret) throw new ServiceError(400, 'password_missing', 'The password is missing.');
  // A refused password doesn't prevent saving: the row is kept with the state `error` and the
  // refusal as its last error.
  const { ok } = test(secret);
  return {
    ...input,
    id,
    password: secret,
    state: ok ? 'ok' : 'error',
    last_error: ok ? null : REFUSAL,
    provider: presetFor(input.address).provider ?? null,
  };
}

export const mailboxRoutes: Route[] = [
  get('/bolm/mail/presets', (call) => presetFor(call.query(z.object({ address: z.email() })).address)),
  post('/bolm/mail/test', (call) => test(call.body(settings).password ?? '')),
  get('/bolm/agents/:agent/mailboxes', (call) => ({ mailboxes: listOf(call).map(view) })),
  post('/bolm/agents/:agent/mailboxes', (call) => {
    const mailbox = rowOf(call, call.world.id('mailbox'), call.body(settings));
    keep(call, [...listOf(call), mailbox]);
    return { mailbox: { ...view(mailbox), test: test(mailbox.password) } };
  }),
  patch('/bolm/agents/:agent/mailboxes/:mailbox', (call) => {
    const old = mailboxOf(call);
    const mailbox = rowOf(call, old.id, call.body(settings), old.password);
    // The new row takes the place of the old one, so the order stays. Comparing by identity works
    // because `mailboxOf` took `old` from this same list.
    keep(
      call,
      listOf(call).map((each) => (each === old ? mailbox : each)),
    );
    return { mailbox: { ...view(mailbox), test: test(mailbox.password) } };
  }),
  del('/bolm/agents/:agent/mailboxes/:mailbox', (call) => {
    const old = mailboxOf(call);
    keep(
      call,
      listOf(call).filter((each) => each !== old),
    );
  }),
  post('/bolm/agents/:agent/mailboxes/:mailbox/test', (call) =>
    test(call.body(settings).password ?? mailboxOf(call).password),
  ),
];
