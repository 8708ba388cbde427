// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { ApiClient } from './api-client';
import { setClientName } from './client-name';
import { normalizePrivacySettings } from './privacy-settings';

type Sent = { request: string; body: unknown };

/** A client whose service answers each request with the next answer, and what it was asked. */
function clientAnswering(...answers: unknown[]) {
  const sent: Sent[] = [];
  const fetch = async (url: RequestInfo | URL, init: RequestInit = {}) => {
    const body = init.body === undefined ? undefined : JSON.parse(String(init.body));
    sent.push({ request: `${init.method} ${String(url).slice('https://api.test'.length)}`, body });
    const answer = answers.shift();
    if (answer instanceof Response) return answer;
    return answer === undefined ? new Response(null, { status: 204 }) : Response.json(answer);
  };
  return { api: new ApiClient('https://api.test', 'wss://api.test', 'token', { fetch }), sent };
}

const status = (code: number) => new Response('{"detail":"Not Found"}', { status: code });

beforeEach(() => setLanguage('en'));
afterEach(() => setClientName(null));

/** What the method is given, what goes out, what comes back; the result is the answer unless told otherwise. */
interface Row {
  call: (api: ApiClient) => Promise<unknown>;
  request: string;
  body?: unknown;
  answer?: unknown;
  result?: unknown;
}

const row = (
  call: Row['call'],
  request: string,
  rest: Pick<Row, 'body' | 'answer' | 'result'> = {},
): [string, Row] => [request, { call, request, ...rest }];

/** The method yields nothing, whatever the service answers. */
const nothing = { answer: { ignored: true }, result: undefined };
/** Has every id by which some record is known, and none of the fields that the page fills in. */
const any = {
  some: 'answer',
  id: '1',
  run_id: '1',
  user_id: '1',
  channel_id: '1',
  label: '1',
  seq: 1,
  user: { id: '1' },
  root: { id: '1', channel_id: '1' },
  channel: { id: '1' },
};
const list = (name: string) => ({ answer: { [name]: [any] }, result: [any] });
const inner = (name: string) => ({ answer: { [name]: any }, result: any });
const mailbox = {
  address: 'a@b.de',
  display_name: null,
  imap_host: 'i',
  imap_port: 993,
  imap_tls: 'ssl' as const,
  smtp_host: 's',
  smtp_port: 465,
  smtp_tls: 'ssl' as const,
  username: 'a@b.de',
  send_mode: 'draft' as const,
};
const memory = { name: ' n ', type: 'user', description: ' d ', content: ' c ', confidence: 'confirmed' };
const trimmedMemory = { ...memory, name: 'n', description: 'd', content: 'c' };
const masks = { redact: ['a'], pseudonymize: ['b'] };
const maskBody = { field_paths: ['a'], pseudonym_paths: ['b'] };

const ROWS: [string, Row][] = [
  // Account and legal consent
  row((a) => a.getProfile(), 'GET /auth/user/profile', { answer: any }),
  row((a) => a.getUserSettings(), 'GET /auth/user/settings', { answer: any }),
  row((a) => a.updateUserSettings({ voice_language: 'de' }), 'PATCH /auth/user/settings', {
    body: { settings: { voice_language: 'de' } },
    answer: any,
  }),
  row((a) => a.deleteAccount('a@b.de'), 'DELETE /auth/user/account', {
    body: { confirm_email: 'a@b.de' },
    ...nothing,
  }),
  row((a) => a.getEmailStatus(), 'GET /auth/email/status', { answer: any }),
  row((a) => a.sendEmailVerification(), 'POST /auth/email/send', { body: {}, answer: any }),
  row((a) => a.confirmEmail('1'), 'POST /auth/email/confirm', { body: { code: '1' }, answer: any }),
  row((a) => a.changeEmail('a@b.de'), 'POST /auth/email/change', { body: { email: 'a@b.de' }, answer: any }),
  row((a) => a.listExports(), 'GET /account/exports', list('exports')),
  row((a) => a.createExport(), 'POST /account/exports', { answer: any }),
  row((a) => a.workspaceArchiveLink('o'), 'POST /account/workspace-archive/link', {
    body: { org_id: 'o' },
    answer: any,
  }),
  row((a) => a.workspaceArchiveLink(), 'POST /account/workspace-archive/link', {
    body: { org_id: 'personal' },
    answer: any,
  }),
  row((a) => a.deletionCheck(), 'GET /account/deletion-check', { answer: any }),
  row((a) => a.getLegalConsent(), 'GET /legal/consent?lang=en', { answer: any }),
  row((a) => a.acceptLegalConsent({ documents: [], locale: 'en' }), 'POST /legal/consent?lang=en', {
    body: { documents: [], locale: 'en' },
    answer: any,
  }),
  row((a) => a.deferLegalConsent(), 'POST /legal/consent/defer?lang=en', { body: {}, answer: any }),

  // Organisations
  row((a) => a.listOrgs(), 'GET /orgs', { answer: [any] }),
  row((a) => a.switchOrg('o'), 'POST /orgs/o/switch', nothing),
  row((a) => a.leaveOrgContext(), 'POST /orgs/leave-context', nothing),
  row((a) => a.createOrg({ name: 'N', slug: 'n' }), 'POST /orgs', {
    body: { name: 'N', slug: 'n' },
    answer: any,
  }),
  row((a) => a.getOrg('o'), 'GET /orgs/o', { answer: any }),
  row((a) => a.updateOrg('o', { avatar_url: null }), 'PATCH /orgs/o', {
    body: { avatar_url: null },
    ...nothing,
  }),
  row((a) => a.deleteOrg('o'), 'DELETE /orgs/o', nothing),
  row((a) => a.orgDeletionCheck('o'), 'GET /orgs/o/deletion-check', { answer: any }),
  row((a) => a.listOrgMembers('o'), 'GET /orgs/o/members', { answer: [any] }),
  row((a) => a.setOrgMemberRole('o', 'u', 'admin'), 'PATCH /orgs/o/members/u/role', {
    body: { role: 'admin' },
    ...nothing,
  }),
  row((a) => a.removeOrgMember('o', 'u'), 'DELETE /orgs/o/members/u', nothing),
  row((a) => a.listOrgInvitations('o'), 'GET /orgs/o/invitations', { answer: [any] }),
  row((a) => a.inviteOrgMember('o', 'a@b.de', 'member'), 'POST /orgs/o/invitations', {
    body: { email: 'a@b.de', role: 'member' },
    answer: any,
  }),
  row((a) => a.revokeOrgInvitation('o', 'i'), 'DELETE /orgs/o/invitations/i', nothing),
  row((a) => a.acceptInvitation('t'), 'POST /orgs/invitations/accept', { body: { token: 't' }, answer: any }),
  row((a) => a.getOrgLegal('o'), 'GET /orgs/o/legal?lang=en', { answer: any }),
  row((a) => a.getRuntimeAck('o'), 'GET /orgs/o/runtime-ack', { answer: any }),
  row((a) => a.acknowledgeRuntimes('o', 3), 'POST /orgs/o/runtime-ack', {
    body: { version: 3 },
    answer: any,
  }),
  row((a) => a.revokeRuntimeAck('o'), 'DELETE /orgs/o/runtime-ack', { answer: any }),
  row((a) => a.listOrgModules('o'), 'GET /orgs/o/modules', { answer: any }),
  row((a) => a.activateOrgModule('o', 'a/b', 'h'), 'POST /orgs/o/modules/a%2Fb/activate', {
    body: { privacy_hash: 'h' },
    ...nothing,
  }),
  row((a) => a.activateOrgModule('o', 'm'), 'POST /orgs/o/modules/m/activate', nothing),
  row((a) => a.deactivateOrgModule('o', 'm'), 'POST /orgs/o/modules/m/deactivate', nothing),

  // Privacy
  row((a) => a.getPrivacySettings('o'), 'GET /orgs/o/privacy/settings', {
    answer: { enabled: true },
    result: normalizePrivacySettings({ enabled: true }),
  }),
  row((a) => a.updatePrivacySettings('o', { images: false }), 'PUT /orgs/o/privacy/settings', {
    body: { images: false },
    answer: { enabled: true, images: false },
    result: normalizePrivacySettings({ enabled: true, images: false }),
  }),
  row(
    (a) => a.updatePrivacySettings('o', { enabled: true, images: true }, true),
    'PUT /orgs/o/privacy/settings',
    {
      body: { pseudonymization_enabled: true },
      answer: { ok: true },
      result: null,
    },
  ),
  row((a) => a.listPrivacyEntities('o'), 'GET /orgs/o/privacy/entities', list('entities')),
  row((a) => a.createPrivacyEntity('o', 'v', 'PER'), 'POST /orgs/o/privacy/entities', {
    body: { entity_value: 'v', entity_type: 'PER' },
    answer: any,
  }),
  row((a) => a.updatePrivacyEntity('o', 'e', { entity_type: 'ORG' }), 'PATCH /orgs/o/privacy/entities/e', {
    body: { entity_type: 'ORG' },
    answer: any,
  }),
  row((a) => a.deletePrivacyEntity('o', 'e'), 'DELETE /orgs/o/privacy/entities/e', nothing),
  row((a) => a.previewPrivacy('o', 't'), 'POST /orgs/o/privacy/preview', {
    body: { text: 't' },
    answer: any,
  }),
  row(
    (a) => a.sendPseudoFeedback('o', { kind: 'missed', term: 't', share: true }),
    'POST /orgs/o/privacy/feedback',
    {
      body: { kind: 'missed', term: 't', share: true },
      answer: any,
    },
  ),
  row((a) => a.listPseudoExceptions('o'), 'GET /orgs/o/privacy/exceptions', list('exceptions')),
  row((a) => a.updatePseudoException('o', 'e', { term: 't' }), 'PATCH /orgs/o/privacy/exceptions/e', {
    body: { term: 't' },
    answer: any,
  }),
  row((a) => a.deletePseudoException('o', 'e'), 'DELETE /orgs/o/privacy/exceptions/e', nothing),
  row((a) => a.listPseudoKeys('o'), 'GET /orgs/o/privacy/pseudonyms', list('pseudonyms')),
  row((a) => a.lookupPseudoKey('o', 'v'), 'POST /orgs/o/privacy/pseudonyms/lookup', {
    body: { value: 'v' },
    ...inner('pseudonym'),
  }),
  row((a) => a.lookupPseudoKey('o', 'v'), 'POST /orgs/o/privacy/pseudonyms/lookup', {
    body: { value: 'v' },
    answer: {},
    result: null,
  }),
  row((a) => a.updatePseudoKey('o', 'k', { placeholder: 'PER_k3x9' }), 'PATCH /orgs/o/privacy/pseudonyms/k', {
    body: { placeholder: 'PER_k3x9' },
    answer: any,
  }),
  row((a) => a.deletePseudoKey('o', 'k'), 'DELETE /orgs/o/privacy/pseudonyms/k', nothing),
  row((a) => a.getFieldMaskOverview('o'), 'GET /orgs/o/privacy/field-masks', { answer: any }),
  row((a) => a.setFieldMasks('o', 'm', masks), 'PUT /orgs/o/modules/m/field-masks', {
    body: maskBody,
    answer: { field_paths: ['c'], pseudonym_paths: [] },
    result: { redact: ['c'], pseudonymize: [] },
  }),
  row((a) => a.setFieldMasks('o', 'm', masks), 'PUT /orgs/o/modules/m/field-masks', {
    body: maskBody,
    result: masks,
  }),
  row((a) => a.previewFieldMasks('o', 'm', masks), 'POST /orgs/o/modules/m/field-masks/preview', {
    body: maskBody,
    answer: any,
  }),

  // People
  row((a) => a.listHumans(), 'GET /bolm/humans', list('humans')),
  row((a) => a.listHumans(), 'GET /bolm/humans', { answer: status(404), result: [] }),
  row((a) => a.setMyHandle('h'), 'PUT /bolm/humans/me', { body: { handle: 'h' }, ...inner('human') }),
  row((a) => a.setMyGender(null), 'PUT /bolm/humans/me', { body: { gender: null }, ...inner('human') }),
  row((a) => a.setMyTimezone('z'), 'PUT /bolm/humans/me', { body: { timezone: 'z' }, ...inner('human') }),

  // Agents
  row((a) => a.listAgents(), 'GET /bolm/agents', { answer: [any] }),
  row((a) => a.getAgent('a'), 'GET /agents/a', { answer: any }),
  row(
    (a) => a.createAgentFromTemplate({ template: 't', lang: 'en', runtime: 'zavi', org_id: null }),
    'POST /bolm/agents/from-template',
    { body: { template: 't', lang: 'en', runtime: 'zavi', org_id: null }, answer: any },
  ),
  row((a) => a.updateAgent('a', { is_active: false }), 'PUT /agents/a', {
    body: { is_active: false },
    answer: any,
  }),
  row((a) => a.deleteAgent('a'), 'DELETE /agents/a', nothing),
  row((a) => a.stopAgent('a'), 'POST /bolm/agents/a/stop', { answer: any }),
  row((a) => a.listRuns('a'), 'GET /agents/a/runs', { answer: [any] }),
  row((a) => a.listInstructionVersions('a'), 'GET /agents/a/instructions/versions', list('versions')),
  row((a) => a.listInstructionVersions('a'), 'GET /agents/a/instructions/versions', {
    answer: { versions: 'no' },
    result: [],
  }),
  row(
    (a) => a.decideInstructionVersion('a', 'v', 'revert'),
    'POST /agents/a/instructions/versions/v/revert',
    { answer: any },
  ),
  row((a) => a.listReminders('a'), 'GET /agents/a/reminders', list('reminders')),
  row((a) => a.createReminder('a', { fire_at: 'f', note: 'n', place: null }), 'POST /agents/a/reminders', {
    body: { fire_at: 'f', note: 'n', place: null },
    ...list('reminders'),
  }),
  row((a) => a.updateReminder('a', 'r', { note: 'n' }), 'PATCH /agents/a/reminders/r', {
    body: { note: 'n' },
    ...list('reminders'),
  }),
  row((a) => a.deleteReminder('a', 'r'), 'DELETE /agents/a/reminders/r', nothing),
  row((a) => a.updateAgentTrigger('a', 't', { is_active: true }), 'PATCH /agents/a/triggers/t', {
    body: { is_active: true },
    ...list('triggers'),
  }),
  row((a) => a.deleteAgentTrigger('a', 't'), 'DELETE /agents/a/triggers/t', list('triggers')),
  row((a) => a.getConnections('a'), 'GET /bolm/agents/a/connections?lang=en', { answer: any }),
  row(
    (a) => a.getConnections('a', { includeInactive: true }),
    'GET /bolm/agents/a/connections?lang=en&include_inactive=1',
    { answer: any },
  ),
  row((a) => a.updateConnections('a', { modules: [] }), 'PUT /bolm/agents/a/connections?lang=en', {
    body: { modules: [] },
    answer: any,
  }),
  row((a) => a.listActivity('a', { beforeId: 'r' }), 'GET /bolm/agents/a/activity?limit=30', { answer: [] }),
  row(
    (a) => a.listActivity('a', { kind: 'failed', beforeId: 'r', before: 't', limit: 5 }),
    'GET /bolm/agents/a/activity?limit=5&before=t&before_id=r&kind=failed',
    { answer: [] },
  ),

  // What an agent has of its own
  row((a) => a.getMailbox('a'), 'GET /bolm/agents/a/mailbox', { answer: { mailbox: null }, result: null }),
  row((a) => a.putMailbox('a', mailbox), 'PUT /bolm/agents/a/mailbox', {
    body: mailbox,
    ...inner('mailbox'),
  }),
  row((a) => a.deleteMailbox('a'), 'DELETE /bolm/agents/a/mailbox', nothing),
  row((a) => a.testMailbox('a', mailbox), 'POST /bolm/agents/a/mailbox/test', { body: mailbox, answer: any }),
  row((a) => a.listMailboxes('a'), 'GET /bolm/agents/a/mailboxes', {
    answer: { mailboxes: [any], usage: any },
    result: { mailboxes: [any], usage: any },
  }),
  row((a) => a.createMailbox('a', mailbox), 'POST /bolm/agents/a/mailboxes', {
    body: mailbox,
    ...inner('mailbox'),
  }),
  row((a) => a.updateMailbox('a', 'm', { send_mode: 'send' }), 'PATCH /bolm/agents/a/mailboxes/m', {
    body: { send_mode: 'send' },
    ...inner('mailbox'),
  }),
  row((a) => a.deleteMailboxById('a', 'm'), 'DELETE /bolm/agents/a/mailboxes/m', nothing),
  row((a) => a.testMailboxById('a', 'm', mailbox), 'POST /bolm/agents/a/mailboxes/m/test', {
    body: mailbox,
    answer: any,
  }),
  row((a) => a.getSshKey('a'), 'GET /bolm/agents/a/ssh-key', { answer: any }),
  row((a) => a.rotateSshKey('a'), 'POST /bolm/agents/a/ssh-key/rotate', { answer: any }),
  row(
    (a) => a.registerSshKey('a', { provider: 'github', kind: 'account' }),
    'POST /bolm/agents/a/ssh-key/registrations',
    {
      body: { provider: 'github', kind: 'account' },
      answer: any,
    },
  ),
  row((a) => a.unregisterSshKey('a', 'r'), 'DELETE /bolm/agents/a/ssh-key/registrations/r', { answer: any }),
  row((a) => a.unregisterSshKey('a', 'r', true), 'DELETE /bolm/agents/a/ssh-key/registrations/r?force=true', {
    answer: any,
  }),
  row((a) => a.getScreen('a'), 'GET /bolm/agents/a/screen', { answer: any }),
  row((a) => a.screenTicket('a'), 'POST /bolm/agents/a/screen/ticket', { answer: any }),
  row((a) => a.startScreen('a'), 'POST /bolm/agents/a/screen/start', { answer: any }),
  row((a) => a.stopScreen('a'), 'POST /bolm/agents/a/screen/stop', nothing),
  row((a) => a.deleteScreenProfile('a'), 'DELETE /bolm/agents/a/screen/profile', nothing),

  // Runs and setup
  row((a) => a.getRunSteps('r'), 'GET /bolm/runs/r/steps', { answer: [any] }),
  row((a) => a.getRuns(['a', 'b'], { live: true }), 'GET /bolm/runs?ids=a%2Cb&live=1', list('runs')),
  row((a) => a.getRuns([]), 'GET /bolm/runs?', { answer: {}, result: [] }),
  row((a) => a.retryRun('r'), 'POST /bolm/runs/r/retry', nothing),
  row((a) => a.dismissRunError('r'), 'POST /bolm/runs/r/dismiss', nothing),
  row((a) => a.listRunErrors(), 'GET /bolm/run-errors', {
    answer: { errors: [any], total: 4 },
    result: { errors: [any], total: 4 },
  }),
  row((a) => a.listRunErrors(), 'GET /bolm/run-errors', {
    answer: { errors: null },
    result: { errors: [], total: 0 },
  }),
  row((a) => a.getSetup(), 'GET /bolm/setup', { answer: any }),
  row((a) => a.getSetupAction('s'), 'GET /bolm/setup/actions/s', { answer: any }),
  row((a) => a.decideSetupAction('s', false), 'POST /bolm/setup/actions/s/decide', {
    body: { accept: false },
    answer: any,
  }),
  row((a) => a.decideSetupAction('s', true, { name: 'n' }), 'POST /bolm/setup/actions/s/decide', {
    body: { accept: true, params: { name: 'n' } },
    answer: any,
  }),
  row((a) => a.completeSetupAction('s', true), 'POST /bolm/setup/actions/s/complete', {
    body: { ok: true },
    answer: any,
  }),
  row((a) => a.completeSetupAction('s', false, 'd'), 'POST /bolm/setup/actions/s/complete', {
    body: { ok: false, detail: 'd' },
    answer: any,
  }),

  // Devices and runtimes
  row((a) => a.listDevices(), 'GET /bolm/devices', list('devices')),
  row((a) => a.forgetDevice('a b'), 'DELETE /bolm/devices/a%20b', list('devices')),
  row((a) => a.decideOsApproval('p', true, 'mac'), 'POST /bolm/os/approvals/p/decide', {
    body: { allow: true, device: 'mac' },
    ...nothing,
  }),
  row(
    (a) => a.markDeviceFileSaved('f', { device: 'web', device_name: null, via: 'chat' }),
    'POST /bolm/device-files/f/saved',
    {
      body: { device: 'web', device_name: null, via: 'chat' },
      ...nothing,
    },
  ),
  row((a) => a.claudeStatus(), 'GET /bolm/claude', { answer: any }),
  row((a) => a.claudeConnect(), 'POST /bolm/claude/connect', { answer: any }),
  row((a) => a.claudeSubmitCode('c'), 'POST /bolm/claude/code', { body: { code: 'c' }, answer: any }),
  row((a) => a.claudeSubmitToken('t'), 'POST /bolm/claude/token', { body: { token: 't' }, answer: any }),
  row((a) => a.claudeDisconnect(false), 'DELETE /bolm/claude?purge=false', nothing),
  row((a) => a.codexStatus(), 'GET /bolm/codex', { answer: any }),
  row((a) => a.codexConnect(), 'POST /bolm/codex/connect', { answer: any }),
  row((a) => a.codexComplete(), 'POST /bolm/codex/complete', { body: { wait_seconds: 25 }, answer: any }),
  row((a) => a.codexSubmitAuthJson('{"a":1}'), 'POST /bolm/codex/token', {
    body: { auth_json: { a: 1 } },
    answer: any,
  }),
  row((a) => a.codexSubmitAuthJson('no json'), 'POST /bolm/codex/token', {
    body: { auth_json: 'no json' },
    answer: any,
  }),
  row((a) => a.codexDisconnect(true), 'DELETE /bolm/codex?purge=true', { answer: any }),

  // Conversations
  row((a) => a.unreadConversations(), 'GET /bolm/unread', { answer: { unread_conversations: 3 }, result: 3 }),
  row((a) => a.unreadConversations(), 'GET /bolm/unread', { answer: {}, result: 0 }),
  row((a) => a.listContextUnread(), 'GET /bolm/contexts/unread', list('contexts')),
  row((a) => a.listChannels(), 'GET /bolm/channels', { answer: [any] }),
  row((a) => a.createChannel({ name: 'n', topic: '', agent_ids: [] }), 'POST /bolm/channels', {
    body: { name: 'n', agent_ids: [] },
    answer: any,
  }),
  row((a) => a.updateChannel('c', { topic: null }), 'PATCH /bolm/channels/c', {
    body: { topic: null },
    answer: any,
  }),
  row((a) => a.deleteChannel('c'), 'DELETE /bolm/channels/c', nothing),
  row((a) => a.addMember('c', 'agent', 'a'), 'POST /bolm/channels/c/members', {
    body: { type: 'agent', id: 'a' },
    ...nothing,
  }),
  row((a) => a.addMember('c', 'agent', 'a', 'm'), 'POST /bolm/channels/c/members', {
    body: { type: 'agent', id: 'a', wake_message_id: 'm' },
    ...nothing,
  }),
  row((a) => a.removeMember('c', 'agent', 'a'), 'DELETE /bolm/channels/c/members/agent/a', nothing),
  row((a) => a.openDm('a'), 'POST /bolm/dm/a', { answer: any }),
  row((a) => a.listMessages('c'), 'GET /bolm/channels/c/messages?limit=50', { answer: [] }),
  row(
    (a) =>
      a.listMessages('c', {
        thread_root_id: 'r',
        limit: 25,
        around: 'm',
        after: 'b',
        before: '2026-01-01T00:00:00+01:00',
      }),
    'GET /bolm/channels/c/messages?before=2026-01-01T00%3A00%3A00%2B01%3A00&after=b&around=m&limit=25&thread_root_id=r',
    { answer: [] },
  ),
  row(
    (a) => a.postMessage('c', { content: '', attachment_ids: [], thread_root_id: null }),
    'POST /bolm/channels/c/messages',
    {
      body: { content: '' },
      answer: any,
    },
  ),
  row(
    (a) => a.postMessage('c', { content: 'x', attachment_ids: ['f'], thread_root_id: 'r', meta: { k: 1 } }),
    'POST /bolm/channels/c/messages',
    { body: { content: 'x', thread_root_id: 'r', attachment_ids: ['f'], meta: { k: 1 } }, answer: any },
  ),
  row((a) => a.markRead('c'), 'POST /bolm/channels/c/read', {
    answer: { unread_conversations: 0 },
    result: 0,
  }),
  row((a) => a.markRead('c', 'r'), 'POST /bolm/channels/c/read', {
    body: { thread_root_id: 'r' },
    answer: {},
    result: undefined,
  }),
  row((a) => a.resetConversation('c'), 'POST /bolm/channels/c/reset', { body: {}, answer: any }),
  row(
    (a) => a.compactConversation('c', { threadRootId: 'r', agentId: 'a' }),
    'POST /bolm/channels/c/compact',
    {
      body: { thread_root_id: 'r', agent_id: 'a' },
      answer: any,
    },
  ),
  row((a) => a.getConversationContext('c'), 'GET /bolm/channels/c/context', { answer: any }),
  row((a) => a.getConversationContext('c', 'r r'), 'GET /bolm/channels/c/context?thread_root_id=r+r', {
    answer: any,
  }),
  row((a) => a.revertTopic('t'), 'POST /bolm/topics/t/revert', { answer: any }),
  row((a) => a.deleteMessage('m'), 'DELETE /bolm/messages/m', { answer: any }),
  row((a) => a.markUnread('m'), 'POST /bolm/messages/m/unread', { answer: any }),
  row((a) => a.deleteAttachment('f'), 'DELETE /bolm/attachments/f', nothing),
  row((a) => a.deleteSentAttachment('f'), 'DELETE /bolm/attachments/f', inner('message')),
  row((a) => a.deleteSentAttachment('f'), 'DELETE /bolm/attachments/f', { result: null }),
  row((a) => a.listFiles(), 'GET /bolm/files?limit=40', { answer: any }),
  row(
    (a) => a.listFiles({ limit: 10, cursor: 'x', q: 'a b', author: 'me', channel_id: 'c', type: 'image' }),
    'GET /bolm/files?type=image&channel_id=c&author=me&q=a+b&cursor=x&limit=10',
    { answer: any },
  ),
  row((a) => a.tileAction('t/1', 'go', { a: 1 }, 'r'), 'POST /bolm/tiles/t%2F1/actions/go', {
    body: { inputs: { a: 1 }, request_id: 'r' },
    answer: any,
  }),
  row((a) => a.answerQuestion('q', { option_ids: ['1'] }), 'POST /bolm/questions/q/answer', {
    body: { option_ids: ['1'] },
    answer: any,
  }),

  // Previews, mail and repositories
  row((a) => a.listPreviews(), 'GET /bolm/previews', { answer: any }),
  row((a) => a.getPreview('p'), 'GET /bolm/previews/p', { answer: any }),
  row((a) => a.openPreview('p'), 'POST /bolm/previews/p/open', { answer: { url: 'u' }, result: 'u' }),
  row((a) => a.openPreviewByHost('h:1', '/x'), 'POST /bolm/previews/host/h%3A1/open', {
    body: { to: '/x' },
    answer: { url: 'u' },
    result: 'u',
  }),
  row((a) => a.sharePreview('p', '24h'), 'POST /bolm/previews/p/shares', {
    body: { expires_in: '24h' },
    answer: any,
  }),
  row((a) => a.revokePreviewShare('p', 's'), 'DELETE /bolm/previews/p/shares/s', nothing),
  row((a) => a.restartPreview('p'), 'POST /bolm/previews/p/restart', {
    answer: { restored: 1 },
    result: { restored: true },
  }),
  row((a) => a.restartPreview('p'), 'POST /bolm/previews/p/restart', { result: { restored: false } }),
  row((a) => a.stopPreview('p'), 'POST /bolm/previews/p/stop', inner('preview')),
  row((a) => a.deletePreview('p'), 'DELETE /bolm/previews/p', nothing),
  row((a) => a.testMailboxRaw(mailbox), 'POST /bolm/mail/test', { body: mailbox, answer: any }),
  row((a) => a.mailPresets('a+b@c.de'), 'GET /bolm/mail/presets?address=a%2Bb%40c.de', { answer: any }),
  row((a) => a.sendMailDraft('d'), 'POST /bolm/mail/drafts/d/send', inner('draft')),
  row((a) => a.discardMailDraft('d'), 'POST /bolm/mail/drafts/d/discard', inner('draft')),
  row((a) => a.listSshRepos('github', '  '), 'GET /bolm/ssh/repos?provider=github', list('repos')),
  row((a) => a.listSshRepos('gitlab', ' a b '), 'GET /bolm/ssh/repos?provider=gitlab&q=a%20b', list('repos')),

  // Modules
  row((a) => a.listModules(), 'GET /modules/registry', { answer: [any] }),
  row((a) => a.listBolmModules(), 'GET /bolm/modules?lang=en', { answer: any }),
  row((a) => a.getBolmModule('m'), 'GET /bolm/modules/m?lang=en', inner('module')),
  row((a) => a.saveModuleConfig('m', { key: 'v' }), 'PUT /bolm/modules/m/config?lang=en', {
    body: { values: { key: 'v' } },
    answer: any,
  }),
  row((a) => a.saveModuleConfig('m', {}, 'h', { way: 'token' }), 'PUT /bolm/modules/m/config?lang=en', {
    body: { values: {}, privacy_hash: 'h', connection: { way: 'token' } },
    answer: any,
  }),
  row((a) => a.probeModuleSecret('m'), 'POST /bolm/modules/m/secrets/probe', { body: {}, answer: any }),
  row((a) => a.disconnectModule('m'), 'DELETE /bolm/modules/m/config?lang=en', inner('module')),
  row((a) => a.startModuleOAuth('m'), 'POST /bolm/modules/m/oauth/start?lang=en', {
    body: {},
    answer: { authorize_url: 'u' },
    result: 'u',
  }),
  row((a) => a.testModule('m'), 'POST /bolm/modules/m/test', { body: { cached: false }, answer: any }),
  row((a) => a.getModulePrivacy('m'), 'GET /public/modules/m/privacy?lang=en', { answer: any }),
  row((a) => a.getModulePrivacy('m', '1/2'), 'GET /public/modules/m/privacy/1%2F2?lang=en', { answer: any }),
  row(
    (a) => a.acceptModulePrivacy('m', { hash: 'h', context: 'user' }),
    'POST /bolm/modules/m/privacy/accept?lang=en',
    {
      body: { hash: 'h', context: 'user' },
      answer: any,
    },
  ),

  // MCP servers
  row((a) => a.listMcpServers(), 'GET /bolm/mcp-servers', list('servers')),
  row((a) => a.getMcpServer('s'), 'GET /bolm/mcp-servers/s', inner('server')),
  row((a) => a.probeMcpServer('u'), 'POST /bolm/mcp-servers/probe', { body: { url: 'u' }, answer: any }),
  row(
    (a) => a.createMcpServer({ url: 'u', name: '', auth_type: 'header', header_value: 'v' }),
    'POST /bolm/mcp-servers',
    {
      body: { url: 'u', auth_type: 'header', header_name: 'Authorization', header_value: 'v' },
      answer: any,
    },
  ),
  row(
    (a) => a.createMcpServer({ url: 'u', auth_type: 'oauth', client_secret: 's' }),
    'POST /bolm/mcp-servers',
    {
      body: { url: 'u', auth_type: 'oauth' },
      answer: any,
    },
  ),
  row(
    (a) => a.createMcpServer({ url: 'u', name: 'n', auth_type: 'oauth', client_id: 'i', client_secret: '' }),
    'POST /bolm/mcp-servers',
    {
      body: { url: 'u', name: 'n', auth_type: 'oauth', client_id: 'i' },
      answer: any,
    },
  ),
  row((a) => a.reconnectMcpServer('s'), 'POST /bolm/mcp-servers/s/reconnect', { body: {}, answer: any }),
  row((a) => a.refreshMcpServer('s'), 'POST /bolm/mcp-servers/s/refresh', inner('server')),
  row((a) => a.renameMcpServer('s', 'n'), 'PATCH /bolm/mcp-servers/s', {
    body: { name: 'n' },
    ...inner('server'),
  }),
  row((a) => a.setMcpApproval('s', 'risky'), 'PATCH /bolm/mcp-servers/s', {
    body: { approval: 'risky' },
    ...inner('server'),
  }),
  row((a) => a.createLocalMcpServer({ link_id: 'l', name: 'n', tools: [] }), 'POST /bolm/mcp-servers/local', {
    body: { link_id: 'l', name: 'n', tools: [] },
    ...inner('server'),
  }),
  row((a) => a.setLocalMcpTools('s', { link_id: 'l', tools: [] }), 'PUT /bolm/mcp-servers/s/local-tools', {
    body: { link_id: 'l', tools: [] },
    ...inner('server'),
  }),
  row((a) => a.deleteMcpServer('s'), 'DELETE /bolm/mcp-servers/s', nothing),
  row((a) => a.getMcpServerAgents('s'), 'GET /bolm/mcp-servers/s/agents', { answer: any }),
  row((a) => a.setMcpServerAgents('s', { agent_ids: ['a'] }), 'PUT /bolm/mcp-servers/s/agents', {
    body: { agent_ids: ['a'] },
    answer: any,
  }),

  // Voice
  row((a) => a.transcribeAvailable(), 'GET /bolm/transcribe', {
    answer: { available: 'yes' },
    result: false,
  }),
  row((a) => a.transcribeStream(), 'GET /bolm/transcribe', {
    answer: { stream: true },
    result: { url: 'wss://api.test/bolm/transcribe/stream', token: 'token' },
  }),
  row((a) => a.transcribeStream(), 'GET /bolm/transcribe', { answer: status(500), result: null }),
  row((a) => a.transcribeCaps(), 'GET /bolm/transcribe', {
    answer: { utterances: true },
    result: { utterances: true, keepalive: false },
  }),
  row((a) => a.startVoiceCall({ kind: 'dm', channel_id: 'c' }), 'POST /bolm/voice/call', {
    body: { place: { kind: 'dm', channel_id: 'c' } },
    answer: any,
  }),
  row((a) => a.voiceCallHeartbeat('c'), 'POST /bolm/voice/call/c/heartbeat', nothing),
  row((a) => a.endVoiceCall('c'), 'DELETE /bolm/voice/call/c', nothing),
  row((a) => a.getVoiceCatalog(), 'GET /bolm/voice/catalog', { answer: any }),

  // Memory
  row((a) => a.listMemories(), 'GET /bolm/memories', list('memories')),
  row((a) => a.getMemory('m'), 'GET /bolm/memories/m', {
    answer: { memory: any },
    result: { memory: any, revisions: [] },
  }),
  row((a) => a.createMemory(memory), 'POST /bolm/memories', { body: trimmedMemory, ...nothing }),
  row((a) => a.updateMemory('m', memory), 'PUT /bolm/memories/m', { body: trimmedMemory, ...nothing }),
  row((a) => a.deleteMemory('m'), 'DELETE /bolm/memories/m', nothing),
  row((a) => a.acceptMemory('m'), 'POST /bolm/memories/m/accept', nothing),
  row((a) => a.resetMemories(), 'POST /bolm/memories/reset', {
    body: { confirm: true },
    answer: { deleted: 7 },
    result: 7,
  }),
  row((a) => a.listMemoryLinks(), 'GET /bolm/memories/graph', list('links')),
  row((a) => a.listMemoryLinks(), 'GET /bolm/memories/graph', { answer: status(422), result: [] }),

  // Board
  row((a) => a.listBoard(), 'GET /bolm/board', list('cards')),
  row((a) => a.listBoard(), 'GET /bolm/board', { answer: status(405), result: [] }),
  row((a) => a.boardHistory('need:1'), 'GET /bolm/board/need%3A1/history', list('stations')),
  row((a) => a.setBoardState('c', 'done'), 'POST /bolm/board/c/state', {
    body: { state: 'done' },
    ...nothing,
  }),
  row((a) => a.mergeBoard('c', null), 'POST /bolm/board/c/merge', { body: { into: null }, ...nothing }),
  row((a) => a.refreshBoard({ event_session_id: 'e' }), 'POST /bolm/board/refresh', {
    body: { event_session_id: 'e' },
    answer: {},
    result: null,
  }),

  // Threads and labels
  row((a) => a.listThreads({ limit: 0 }), 'GET /bolm/threads', {
    answer: { labels: 'no' },
    result: { threads: [], unread_total: 0, unread_threads: 0, has_more: false, labels: undefined },
  }),
  row(
    (a) => a.listThreads({ label: 'l', limit: 30, before: 'b' }),
    'GET /bolm/threads?before=b&limit=30&label=l',
    {
      answer: { threads: [any], unread_total: 2, unread_threads: 1, has_more: true, labels: [any] },
    },
  ),
  row((a) => a.markAllThreadsRead(), 'POST /bolm/threads/read', {
    answer: { unread_conversations: 2 },
    result: 2,
  }),
  row((a) => a.listLabels(), 'GET /bolm/labels', list('labels')),
  row((a) => a.listLabeled([' ', 'a'], { limit: 9 }), 'GET /bolm/labels/messages?label=a&limit=9', {
    answer: {},
    result: { label: 'a', messages: [], has_more: false },
  }),
  row((a) => a.listLabeled([]), 'GET /bolm/labels/messages?', {
    answer: {},
    result: { label: '', messages: [], has_more: false },
  }),
  row((a) => a.renameLabel('a', 'b'), 'POST /bolm/labels/rename', {
    body: { label: 'a', to: 'b' },
    answer: any,
  }),
  row((a) => a.mergeLabels(['a'], 'b'), 'POST /bolm/labels/merge', {
    body: { labels: ['a'], into: 'b' },
    answer: any,
  }),
  row((a) => a.deleteLabels(['a']), 'POST /bolm/labels/delete', { body: { labels: ['a'] }, answer: any }),
];

test.each(ROWS)('%s', async (_name, { call, request, body, answer, ...rest }) => {
  const { api, sent } = clientAnswering(answer);
  const result = await call(api);
  expect(sent).toEqual([{ request, body }]);
  expect({ result }).toMatchObject({ result: 'result' in rest ? rest.result : answer });
});

test('every endpoint has a row', () => {
  const called = new Set(ROWS.flatMap(([, { call }]) => /\ba\.(\w+)\(/.exec(String(call))?.[1] ?? []));
  const { api } = clientAnswering();
  const endpoints = Object.entries(api).flatMap(([name, value]) => (typeof value === 'function' ? name : []));
  expect(endpoints.filter((name) => !called.has(name))).toEqual(['createAgent']);
});

describe('missing features', () => {
  test.each([
    ['the board for 422', (a: ApiClient) => a.listBoard(), 422],
    ['people for 500', (a: ApiClient) => a.listHumans(), 500],
    ['mailboxes for 403', (a: ApiClient) => a.listMailboxes('a'), 403],
  ])('a refusal is no missing feature: %s', async (_name, call, code) => {
    await expect(call(clientAnswering(status(code)).api)).rejects.toMatchObject({ status: code });
  });

  test('agents come from the older list, in the form of the new one', async () => {
    const plain = [
      {
        id: '1',
        name: 'Süße Maus',
        slug: '',
        description: 'Sorts',
        runtime: 'gpt',
        color: '#fff',
        is_active: false,
      },
    ];
    const { api, sent } = clientAnswering(status(404), plain);
    expect(await api.listAgents()).toEqual([
      {
        id: '1',
        name: 'Süße Maus',
        slug: 'suesse-maus',
        job: 'Sorts',
        runtime: 'zavi',
        avatar_color: '#fff',
        icon: null,
        is_active: false,
        status: { state: 'sleeping' },
      },
    ]);
    expect(sent.map(({ request }) => request)).toEqual(['GET /bolm/agents', 'GET /agents']);
  });

  test('an agent with one mailbox', async () => {
    const { api } = clientAnswering(status(501), { mailbox: any });
    expect(await api.listMailboxes('a')).toEqual({ mailboxes: [any], usage: null, legacy: true });
  });
});

describe('createAgent', () => {
  const fields = {
    name: 'N',
    slug: 'n',
    job: 'j',
    instructions: '',
    runtime: 'zavi' as const,
    avatar_color: '#fff',
  };
  const created = {
    name: 'N',
    slug: 'n',
    job: 'j',
    description: 'j',
    instructions: '',
    runtime: 'zavi',
    avatar_color: '#fff',
    color: '#fff',
    is_active: true,
  };

  test('is one request when nothing follows', async () => {
    const { api, sent } = clientAnswering({ id: '1' });
    await api.createAgent({
      ...fields,
      os_access: 'off',
      triggers: [],
      voice: '',
      environment_access: false,
    });
    expect(sent).toEqual([{ request: 'POST /agents', body: { ...created, environment_access: false } }]);
  });

  test('sets what only an existing agent can have', async () => {
    const { api, sent } = clientAnswering({ id: '1' }, { id: '1', updated: true });
    const agent = await api.createAgent({ ...fields, icon: 'i', os_access: 'view', self_edit: true });
    expect(agent).toEqual({ id: '1', updated: true });
    expect(sent[1]).toEqual({
      request: 'PUT /agents/1',
      body: { os_access: 'view', os_device_id: null, self_edit: true },
    });
  });

  test('a failed follow-up names the agent that exists', async () => {
    const { api } = clientAnswering({ id: '1' }, status(500));
    await expect(api.createAgent({ ...fields, self_edit: true })).rejects.toMatchObject({
      status: 500,
      createdAgentId: '1',
    });
  });
});

test('the client name goes with an accepted privacy notice', async () => {
  setClientName('mac');
  const { api, sent } = clientAnswering(any);
  await api.acceptModulePrivacy('m', { hash: 'h', context: 'org' });
  expect(sent[0]?.body).toEqual({ hash: 'h', context: 'org', client: 'mac' });
});

test.each(['..', '.', ''])('an id %j never leaves: it would address something else', async (id) => {
  const { api, sent } = clientAnswering();
  await expect(api.deleteOrg(id)).rejects.toMatchObject({ name: 'ApiError', status: 0 });
  await expect(api.deleteMessage(id)).rejects.toMatchObject({ status: 0 });
  expect(sent).toEqual([]);
});
