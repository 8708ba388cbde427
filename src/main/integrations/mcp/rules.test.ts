import { expect, test } from 'vitest';
import { cleanDraft, cleanStored } from './draft';
import { classifyFailure, connectProblem, hasCertainlyNotRun } from './failures';
import { callBudget, parseRequest } from './requests';
import { MAX_RESULT_BYTES, okResult } from './results';
import { SecretMap } from './secret-map';
import { cleanTools } from './tools';

const bytes = (value: unknown) => Buffer.byteLength(JSON.stringify(value));

test('a deadline is understood in seconds, in milliseconds and as a date', () => {
  const now = 1_700_000_000_000;
  const budget = (expires_at: unknown) => callBudget(parseRequest({ request_id: 'r', expires_at })!, now);
  expect([1_700_000_030, now + 5000, new Date(now + 7000).toISOString()].map(budget)).toEqual([
    30_000, 5000, 7000,
  ]);
  expect([null, 'soon', now + 1e9, now - 1].map(budget)).toEqual([60_000, 60_000, 60_000, 0]);
  expect([{}, [], null, { request_id: ' ' }, { request_id: 'x'.repeat(101) }].map(parseRequest)).toEqual(
    Array(5).fill(null),
  );
  expect(parseRequest({ request_id: ' r ', arguments: [1] })).toMatchObject({
    request_id: 'r',
    arguments: {},
  });
});

test('a result stays unchanged up to the size limit, and is shortened to text above it', () => {
  const answer = (text: string) => ({ content: [{ type: 'text', text }], isError: true });
  const room = MAX_RESULT_BYTES - bytes(okResult('r', answer('')));
  const exact = okResult('r', answer('x'.repeat(room)));
  expect([bytes(exact), exact]).toEqual([
    MAX_RESULT_BYTES,
    { request_id: 'r', ok: true, ...answer('x'.repeat(room)) },
  ]);
  // Line breaks, quotes and control characters are longer as JSON, and an emoji could be cut in half.
  for (const text of [
    'x'.repeat(room + 1),
    '"\n'.repeat(2e6),
    '\u0001'.repeat(2e6),
    `a${'🐈'.repeat(1e6)}`,
  ]) {
    const cut = okResult('r', {
      content: [{ type: 'image', data: 'x'.repeat(4e6) }, ...answer(text).content],
    });
    const [item, ...more] = cut.content as { text: string }[];
    expect(bytes(cut)).toBeLessThanOrEqual(MAX_RESULT_BYTES);
    expect(bytes(cut)).toBeGreaterThan(MAX_RESULT_BYTES - 5000);
    expect(more).toEqual([]);
    expect(item!.text).not.toMatch(/\p{Surrogate}/u);
    expect(item!.text).toMatch(/\n\n\[truncated: the result was larger than 2 MB\]$/);
  }
  const structured = okResult('r', { content: [], structuredContent: { wind: 4 } });
  expect(structured.content).toEqual([{ type: 'text', text: '{"wind":4}' }]);
});

test('a list of tools is converted to the form that the service accepts', () => {
  const many = Array.from({ length: 250 }, (_, i) => ({ name: `t${i}` }));
  expect(cleanTools(many)).toHaveLength(200);
  expect(
    cleanTools([
      null,
      { name: ' a ', title: ' ', inputSchema: [], annotations: { readOnlyHint: 'true', other: 1 } },
      { name: 'a', title: 'twice' },
      { name: 'x'.repeat(129) },
      { name: 'b', inputSchema: { type: 'object', x: 1 }, annotations: { readOnlyHint: true, other: 1 } },
    ]),
  ).toEqual([
    { name: 'a', inputSchema: { type: 'object' } },
    { name: 'b', inputSchema: { type: 'object', x: 1 }, annotations: { readOnlyHint: true } },
  ]);
});

test('the form of a server is cleaned, or refused with a reason', () => {
  const draft = { name: ' Haus ', url: ' http://localhost:1/mcp ', headers: { ' X-Key ': null, ' ': 'y' } };
  expect(cleanDraft(draft)).toEqual({
    ok: true,
    draft: { name: 'Haus', url: 'http://localhost:1/mcp', headers: { 'X-Key': null } },
  });
  const code = (change: object) => cleanDraft({ ...draft, ...change });
  expect(code({ name: ' ' })).toEqual({ ok: false, code: 'name' });
  expect(code({ url: 'ftp://localhost' })).toEqual({ ok: false, code: 'url' });
  expect(code({ headers: { 'X Key': 'a' } })).toEqual({ ok: false, code: 'header_key' });
  expect(code({ url: 'https://example.com/mcp' })).toEqual({ ok: false, code: 'not_local' });
  const stored = { id: '1', name: 'a', url: 'http://localhost', userId: 'u', headerKeys: ['a', 1] };
  expect(cleanStored([{ id: '2', command: 'npx' }, null, stored])).toEqual([
    { ...stored, headerKeys: ['a'] },
  ]);
});

test('keys can be kept, replaced and deleted, and are never stored unencrypted', () => {
  const store = new Map<string, string>();
  const cipher = {
    works: true,
    available: () => cipher.works,
    encrypt: (text: string) => Buffer.from(text).reverse(),
    decrypt: (bytes: Buffer) => String(Buffer.from(bytes).reverse()),
  };
  const secrets = new SecretMap(
    {
      get: (id) => store.get(id) ?? '',
      set: (id, text) => store.set(id, text),
      delete: (id) => store.delete(id),
    },
    cipher,
  );
  expect(secrets.set('s', { a: 'one', b: 'two' })).toEqual(['a', 'b']);
  expect(secrets.set('s', { a: null, c: null, d: 'new' })).toEqual(['a', 'd']);
  expect(secrets.get('s')).toEqual({ a: 'one', d: 'new' });
  expect([secrets.resolve('s', { a: null, b: 'x' }), secrets.resolve(null, { a: null })]).toEqual([
    { a: 'one', b: 'x' },
    {},
  ]);
  cipher.works = false;
  for (const a of ['other', null]) expect(() => secrets.set('s', { a })).toThrow('encryption_unavailable');
  expect(secrets.get('s')).toEqual({ a: 'one', d: 'new' });
  expect([secrets.set('s', {}), store.size]).toEqual([[], 0]);
  expect(secrets.set('s', { a: null })).toEqual([]);
});

test('a server’s error about its own connections doesn’t count as a lost connection', () => {
  const said = Object.assign(new Error('connect ECONNREFUSED the database'), { code: -32603 });
  expect([classifyFailure(said), hasCertainlyNotRun(said)]).toEqual(['failed', false]);
  const unknown = Object.assign(new Error('Tool x not found'), { code: -32602 });
  expect(classifyFailure(unknown)).toBe('unknown_tool');
  const page = Object.assign(new Error('401 unauthorized, timeout'), { status: 500 });
  expect(connectProblem(page)).toBe('not_mcp');
  const reset = new TypeError('fetch failed', { cause: Object.assign(new Error(), { code: 'ECONNRESET' }) });
  expect([classifyFailure(reset), hasCertainlyNotRun(reset)]).toEqual(['not_running', false]);
});
