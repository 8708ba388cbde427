// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { ApiClient } from './api-client';
import { setClientName } from './client-name';
import { normalizePrivacySettings } from './privacy-settings';

/**
 * `request` holds the method and the path with its query, such as `GET /bolm/board`. `body` is the
 * parsed JSON, so tests compare values and not the order of keys in a text. It is undefined if the
 * request had no body.
 */
type Sent = { request: string; body: unknown };

/** Returns a client that receives the given responses one after the other, and a list of the requests it sent. */
function clientAnswering(...answers: unknown[]) {
  // The caller gets this same array before any request is made. It fills up during the calls, so
  // it must be read after they have been awaited.
  const sent: Sent[] = [];
  // Takes the place of the global function for this one client. No request leaves the test, and
  // there is nothing to restore afterwards.
  const fetch = async (url: RequestInfo | URL, init: RequestInit = {}) => {
    // The check comes first because `JSON.parse` would throw on the text 'undefined'. Bodies must
    // be JSON; any other body makes the request fail here.
    const body = init.body === undefined ? undefined : JSON.parse(String(init.body));
    sent.push({ request: `${init.method} ${String(url).slice('https://api.test'.length)}`, body });
    // Answers are used up in the order of the requests, not matched by path. Once none is left,
    // `shift` returns undefined, and further requests get a 204. An unexpected request therefore
    // doesn't fail by itself; a test has to compare `sent`.
    const answer = answers.shift();
    // A prepared response passes as it is, which is how a test sets an error status. Other values
    // are sent as JSON with status 200.
    if (answer instanceof Response) return answer;
    // `Response.json` throws for undefined, and a 204 must not have a body, hence the separate
    // case with null. An answer of null, in contrast, would be sent as JSON.
    return answer === undefined ? new Response(null, { status: 204 }) : Response.json(answer);
  };
  return { api: new ApiClient('https://api.test', 'wss://api.test', 'token', { fetch }), sent };
}

/**
 * The body is the same for every code, even for 500, so tests that use this differ in the status
 * alone.
 */
const status = (code: number) => new Response('{"detail":"Not Found"}', { status: code });

// The language is shared by the whole module and appears in some of the expected requests as
// `lang=en`. Another language would make those rows fail.
beforeEach(() => setLanguage('en'));
// The name is module state that outlives a test. Without the reset, 'mac' would carry over from
// the test that sets it into later ones.
afterEach(() => setClientName(null));

/** A call, the request it should send, the response and the expected result. The default result is the response. */
interface Row {
  call: (api: ApiClient) => Promise<unknown>;
  request: string;
  /**
   * Left out if the request must not have a body: the comparison then expects undefined.
   */
  body?: unknown;
  /**
   * Left out for an empty 204. A `Response` is passed on with its own status.
   */
  answer?: unknown;
  /**
   * What counts is whether the key is present. `result: undefined` demands that the method returns
   * nothing, while a row without the key expects the answer itself.
   */
  result?: unknown;
}

/**
 * The request comes first in the pair because `test.each` puts that element into the test's title.
 * Rows may share a request, as with the two for `GET /bolm/unread`, which differ in their answers.
 */
const row = (
  call: Row['call'],
  request: string,
  rest: Pick<Row, 'body' | 'answer' | 'result'> = {},
): [string, Row] => [request, { call, request, ...rest }];

/** The method returns nothing, whatever the response is. */
const nothing = { answer: { ignored: true }, result: undefined };
/** A 404 counts as a successful deletion, because the object is already deleted. */
const gone = { answer: status(404), result: undefined };
/** A record that every reader accepts, because it has every possible id. */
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
/**
 * The answer wraps the entries and the result doesn't, so the method has to unwrap them.
 * `list('runs')` answers `{ runs: [any] }` and expects `[any]`.
 */
const list = (name: string) => ({ answer: { [name]: [any] }, result: [any] });
/**
 * The spaces around the name, description and content are deliberate: `createMemory` must remove
 * them before it sends the record.
 */
const memory = { name: ' n ', type: 'user', description: ' d ', content: ' c ', confidence: 'confirmed' };
/**
 * The trimmed values must come after the spread, or the originals would overwrite them.
 */
const trimmedMemory = { ...memory, name: 'n', description: 'd', content: 'c' };
/**
 * The names used by the page. In the row without an answer, `setFieldMasks` must return these same
 * masks, because the service sent none back.
 */
const masks = { redact: ['a'], pseudonymize: ['b'] };
/**
 * The same masks under the service's names: `redact` becomes `field_paths` and `pseudonymize`
 * becomes `pseudonym_paths`.
 */
const maskBody = { field_paths: ['a'], pseudonym_paths: ['b'] };

/** Only methods that do more than pass on their arguments. */
const ROWS: [string, Row][] = [
  // Speech recognition: a feature is only supported if its value is true
  row((a) => a.transcribeCaps(), 'GET /bolm/transcribe', {
    answer: { utterances: true, keepalive: 'yes' },
    result: { utterances: true, keepalive: false },
  }),
  row((a) => a.forgetDevice('a/b'), 'DELETE /bolm/devices/a%2Fb', list('devices')),

  // Account and legal consent
  row((a) => a.workspaceArchiveLink(), 'POST /account/workspace-archive/link', {
    body: { org_id: 'personal' },
    answer: any,
  }),

  // Organisations
  row((a) => a.activateOrgModule('o', 'a/b', 'h'), 'POST /orgs/o/modules/a%2Fb/activate', {
    body: { privacy_hash: 'h' },
    ...nothing,
  }),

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
  row((a) => a.lookupPseudoKey('o', 'v'), 'POST /orgs/o/privacy/pseudonyms/lookup', {
    body: { value: 'v' },
    answer: {},
    result: null,
  }),
  row((a) => a.setFieldMasks('o', 'm', masks), 'PUT /orgs/o/modules/m/field-masks', {
    body: maskBody,
    answer: { field_paths: ['c'], pseudonym_paths: [] },
    result: { redact: ['c'], pseudonymize: [] },
  }),
  row((a) => a.setFieldMasks('o', 'm', masks), 'PUT /orgs/o/modules/m/field-masks', {
    body: maskBody,
    result: masks,
  }),

  // Objects that may already be deleted
  row((a) => a.deleteMcpServer('s'), 'DELETE /bolm/mcp-servers/s', gone),
  row((a) => a.deletePreview('p'), 'DELETE /bolm/previews/p', gone),
  row((a) => a.revokePreviewShare('p', 's'), 'DELETE /bolm/previews/p/shares/s', gone),
  row((a) => a.deleteMailboxById('a', 'm'), 'DELETE /bolm/agents/a/mailboxes/m', gone),

  // People
  row((a) => a.listHumans(), 'GET /bolm/humans', { answer: status(404), result: [] }),

  // Agents
  row((a) => a.listInstructionVersions('a'), 'GET /agents/a/instructions/versions', {
    answer: { versions: 'no' },
    result: [],
  }),
  row(
    (a) => a.getConnections('a', { includeInactive: true }),
    'GET /bolm/agents/a/connections?lang=en&include_inactive=1',
    { answer: any, result: { modules: [] } },
  ),
  row((a) => a.listActivity('a', { beforeId: 'r' }), 'GET /bolm/agents/a/activity?limit=30', { answer: [] }),
  row(
    (a) => a.listActivity('a', { kind: 'failed', beforeId: 'r', before: 't', limit: 5 }),
    'GET /bolm/agents/a/activity?limit=5&before=t&before_id=r&kind=failed',
    { answer: [] },
  ),

  // An agent's SSH key
  row((a) => a.unregisterSshKey('a', 'r', true), 'DELETE /bolm/agents/a/ssh-key/registrations/r?force=true', {
    answer: { ssh_key: any },
    result: any,
  }),

  // Runs and setup
  row((a) => a.getRuns(['a', 'b'], { live: true }), 'GET /bolm/runs?ids=a%2Cb&live=1', list('runs')),
  row((a) => a.getRuns([]), 'GET /bolm/runs?', { answer: {}, result: [] }),
  row((a) => a.listRunErrors(), 'GET /bolm/run-errors', {
    answer: { errors: null },
    result: { errors: [], total: 0 },
  }),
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
  row((a) => a.claudeDisconnect(false), 'DELETE /bolm/claude?purge=false', nothing),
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
  row((a) => a.createChannel({ name: 'n', topic: '', agent_ids: [] }), 'POST /bolm/channels', {
    body: { name: 'n', agent_ids: [] },
    answer: any,
  }),
  row((a) => a.addMember('c', 'agent', 'a'), 'POST /bolm/channels/c/members', {
    body: { type: 'agent', id: 'a' },
    ...nothing,
  }),
  row((a) => a.addMember('c', 'agent', 'a', 'm'), 'POST /bolm/channels/c/members', {
    body: { type: 'agent', id: 'a', wake_message_id: 'm' },
    ...nothing,
  }),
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
  row(
    (a) => a.compactConversation('c', { threadRootId: 'r', agentId: 'a' }),
    'POST /bolm/channels/c/compact',
    {
      body: { thread_root_id: 'r', agent_id: 'a' },
      answer: any,
    },
  ),
  row((a) => a.getConversationContext('c', 'r r'), 'GET /bolm/channels/c/context?thread_root_id=r+r', {
    answer: { agents: [{ agent_id: 7, context_tokens: 'many' }, {}] },
    result: [{ agent_id: '7', context_tokens: null }],
  }),
  row((a) => a.deleteSentAttachment('f'), 'DELETE /bolm/attachments/f', { result: null }),
  row((a) => a.listFiles(), 'GET /bolm/files?limit=40', {
    answer: { items: [{ name: 'without id' }], next_cursor: 'n' },
    result: { items: [], next_cursor: 'n' },
  }),
  row(
    (a) => a.listFiles({ limit: 10, cursor: 'x', q: 'a b', author: 'me', channel_id: 'c', type: 'image' }),
    'GET /bolm/files?type=image&channel_id=c&author=me&q=a+b&cursor=x&limit=10',
    { result: { items: [], next_cursor: null } },
  ),
  row((a) => a.tileAction('t/1', 'go', { a: 1 }, 'r'), 'POST /bolm/tiles/t%2F1/actions/go', {
    body: { inputs: { a: 1 }, request_id: 'r' },
    answer: { tile: { state: 'done' } },
  }),

  // Previews, mail and repositories
  row((a) => a.openPreviewByHost('h:1', '/x'), 'POST /bolm/previews/host/h%3A1/open', {
    body: { to: '/x' },
    answer: { url: 'https://u' },
    result: 'https://u',
  }),
  row((a) => a.restartPreview('p'), 'POST /bolm/previews/p/restart', {
    answer: { restored: 1 },
    result: { restored: true },
  }),
  row((a) => a.restartPreview('p'), 'POST /bolm/previews/p/restart', { result: { restored: false } }),
  row((a) => a.mailPresets('a+b@c.de'), 'GET /bolm/mail/presets?address=a%2Bb%40c.de', { answer: any }),
  row((a) => a.listSshRepos('github', '  '), 'GET /bolm/ssh/repos?provider=github', list('repos')),
  row((a) => a.listSshRepos('gitlab', ' a b '), 'GET /bolm/ssh/repos?provider=gitlab&q=a%20b', list('repos')),

  // Modules
  row((a) => a.saveModuleConfig('m', {}, 'h', { way: 'token' }), 'PUT /bolm/modules/m/config?lang=en', {
    body: { values: {}, privacy_hash: 'h', connection: { way: 'token' } },
    answer: { module: { module_name: 'm' } },
    result: { module: expect.objectContaining({ module_name: 'm', fields: [] }), check: null },
  }),
  row((a) => a.probeModuleSecret('m'), 'POST /bolm/modules/m/secrets/probe', {
    body: {},
    answer: { field: 'totp' },
  }),
  row((a) => a.getModulePrivacy('m', '1/2'), 'GET /public/modules/m/privacy/1%2F2?lang=en', { answer: any }),

  // Memory
  row((a) => a.getMemory('m'), 'GET /bolm/memories/m', {
    answer: { memory: any },
    result: { memory: any, revisions: [] },
  }),
  row((a) => a.createMemory(memory), 'POST /bolm/memories', { body: trimmedMemory, ...nothing }),
  row((a) => a.resetMemories(), 'POST /bolm/memories/reset', {
    body: { confirm: true },
    answer: { deleted: 7 },
    result: 7,
  }),
  row((a) => a.listMemoryLinks(), 'GET /bolm/memories/graph', { answer: status(422), result: [] }),

  // Board
  row((a) => a.listBoard(), 'GET /bolm/board', { answer: status(405), result: [] }),
  row((a) => a.boardHistory('need:1'), 'GET /bolm/board/need%3A1/history', { answer: {}, result: [] }),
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
  row((a) => a.markAllThreadsRead(), 'POST /bolm/threads/read', {
    answer: { unread_conversations: 2 },
    result: 2,
  }),
  row((a) => a.listLabeled([' ', 'a'], { limit: 9 }), 'GET /bolm/labels/messages?label=a&limit=9', {
    answer: {},
    result: { label: 'a', messages: [], has_more: false },
  }),
  row((a) => a.listLabeled([]), 'GET /bolm/labels/messages?', {
    answer: {},
    result: { label: '', messages: [], has_more: false },
  }),
];

// Runs every row with a client of its own, so no answers or recorded requests pass from one row to
// the next.
test.each(ROWS)(
  'a method sends %s and returns the right result',
  async (_name, { call, request, body, answer, ...rest }) => {
    const { api, sent } = clientAnswering(answer);
    const result = await call(api);
    // Compares the whole list, so the row also fails if the method sends a second request or none
    // at all.
    expect(sent).toEqual([{ request, body }]);
    // `rest` has the key `result` only if the row sets it. A test for undefined would confuse the
    // rows that expect nothing with those that expect the answer. Both sides are wrapped in an
    // object because `toMatchObject` needs one, while results may be numbers, null or undefined.
    // Additional members of a returned record are accepted.
    expect({ result }).toMatchObject({ result: 'result' in rest ? rest.result : answer });
  },
);

describe('missing features', () => {
  // These statuses lie just outside what each method treats as a missing feature. The board
  // becomes an empty list on 405 but not on 422, people on 404 but not on 500, and mailboxes use
  // another request after 501 but not after 403.
  test.each([
    ['listing the board fails with 422', (a: ApiClient) => a.listBoard(), 422],
    ['listing people fails with 500', (a: ApiClient) => a.listHumans(), 500],
    ['listing mailboxes fails with 403', (a: ApiClient) => a.listMailboxes('a'), 403],
  ])('other errors don’t count as a missing feature: %s', async (_name, call, code) => {
    // The original status must survive, since callers decide by it what to do.
    await expect(call(clientAnswering(status(code)).api)).rejects.toMatchObject({ status: code });
  });

  test('agents from the older endpoint are converted to the current format', async () => {
    // The older format. `description` has to become `job` and `color` has to become
    // `avatar_color`, while the runtime and the inactive state need translating.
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
    // The 404 answers the first request and makes the client ask the older endpoint, which gets
    // the array. The array is one answer, not a list of answers.
    const { api, sent } = clientAnswering(status(404), plain);
    // `toEqual` also rules out leftovers such as `description` or `color`. The slug is made from
    // the name: 'Süße Maus' is put in lower case, ü becomes ue, ß becomes ss and the space becomes
    // a hyphen. An agent that isn't active gets the state 'sleeping', and the missing icon becomes
    // null.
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
    // The order matters: the current endpoint is asked first and the older one only after its
    // failure.
    expect(sent.map(({ request }) => request)).toEqual(['GET /bolm/agents', 'GET /agents']);
  });

  test('the only mailbox of an agent is returned as a list', async () => {
    // The 501 leads to a second request, whose answer holds a single record under `mailbox` and
    // not a list.
    const { api } = clientAnswering(status(501), { mailbox: any });
    // `legacy` lets callers tell this converted answer from a real list of mailboxes.
    expect(await api.listMailboxes('a')).toMatchObject({ mailboxes: [any], legacy: true });
  });
});

describe('createAgent', () => {
  // `as const` keeps the literal type 'zavi'. As a plain string, the value wouldn't fit a
  // parameter that accepts only certain runtimes.
  const fields = {
    name: 'N',
    slug: 'n',
    job: 'j',
    instructions: '',
    runtime: 'zavi' as const,
    avatar_color: '#fff',
  };
  // The body that creating an agent from `fields` must produce. The job is sent as both `job` and
  // `description`, the colour as both `avatar_color` and `color`, and `is_active` is added
  // although the caller doesn't set it.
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

  test('sends one request if the agent has no settings that need a second one', async () => {
    const { api, sent } = clientAnswering({ id: '1' });
    // Access that is off and a list without triggers ask for nothing beyond the defaults, so they
    // must not cause a second request. `environment_access` is different: its false belongs in the
    // first body.
    await api.createAgent({
      ...fields,
      os_access: 'off',
      triggers: [],
      voice: '',
      environment_access: false,
    });
    // As the whole list is compared, this also proves that no `PUT` followed and that the other
    // settings were left out.
    expect(sent).toEqual([{ request: 'POST /agents', body: { ...created, environment_access: false } }]);
  });

  test('sends a second request for settings that only an existing agent can have', async () => {
    // Only the second answer has `updated`, which shows below that the method returns the agent as
    // it is after the second request.
    const { api, sent } = clientAnswering({ id: '1' }, { id: '1', updated: true });
    const agent = await api.createAgent({ ...fields, icon: 'i', os_access: 'view', self_edit: true });
    expect(agent).toEqual({ id: '1', updated: true });
    // The path uses the id from the first answer. `os_device_id` is sent as null although the call
    // names no device. `icon` must not appear here, because it isn't one of the settings that need
    // an existing agent.
    expect(sent[1]).toEqual({
      request: 'PUT /agents/1',
      body: { os_access: 'view', os_device_id: null, self_edit: true },
    });
  });

  test('reports the id of the created agent if the second request fails', async () => {
    // The first request succeeds and the second fails, so an agent exists although the call as a
    // whole is rejected.
    const { api } = clientAnswering({ id: '1' }, status(500));
    // `self_edit` alone is enough to cause the second request. The error keeps the status of that
    // request and also carries the id from the first answer.
    await expect(api.createAgent({ ...fields, self_edit: true })).rejects.toMatchObject({
      status: 500,
      createdAgentId: '1',
    });
  });
});

test('the client name is sent with an accepted privacy notice', async () => {
  // Has to be set before the call: the method takes the name from the module state, not from its
  // arguments.
  setClientName('mac');
  const { api, sent } = clientAnswering(any);
  await api.acceptModulePrivacy('m', { hash: 'h', context: 'org' });
  // The caller passed only `hash` and `context`; `client` was added by the method.
  expect(sent[0]?.body).toEqual({ hash: 'h', context: 'org', client: 'mac' });
});

// Encoding leaves dots as they are, and URL parsing resolves them: `/orgs/..` would become `/`, so
// the deletion would go to another address. `%j` prints the ids in quotes, which keeps the titles
// readable.
test.each(['..', '.', ''])('the id %j is never sent, because it would change the path', async (id) => {
  // No answers are given on purpose. If a request were sent after all, it would get a 204, the
  // call would succeed and the expected rejection would be missing.
  const { api, sent } = clientAnswering();
  // Status 0 stands for a request without a response, here because it was never sent. The error
  // must arrive as a rejection; a synchronous throw would end the test before `rejects` could
  // check it.
  await expect(api.deleteOrg(id)).rejects.toMatchObject({ name: 'ApiError', status: 0 });
  await expect(api.deleteMessage(id)).rejects.toMatchObject({ status: 0 });
  // The rejections alone wouldn't prove this, since a request could have been sent before the
  // error.
  expect(sent).toEqual([]);
});
