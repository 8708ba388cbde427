// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  clientPolicyVerdict,
  outdatedPolicyFrom426,
  parseClientPolicy,
  policyMessage,
} from './client-policy';
import {
  installClientPolicyFetch,
  isApiRequest,
  refreshClientPolicy,
  withHeaderIfMissing,
} from './policy-fetch';
import { getClientPolicy } from './policy-store';
import { localDayKey, shouldHintUpdate } from './update-hint';
import { updateLockView } from './update-lock';
import { isVersionOlder } from './version';

// Missing parts count as 0, so 2.0 equals 2.0.0. Builds matter only if both sides have one, and
// then as numbers: 5 is less than 12. 2.0-beta and 2.0.0.0.0 don't parse, so nothing is older than
// them.
test.each([
  ['2.0.9', '2.0.10', true],
  ['v2.0.10', '2.0.10', false],
  ['2.0', '2.0.0', false],
  ['2.0.10 (5)', '2.0.10', false],
  ['2.0.10 (5)', '2.0.10 (12)', true],
  ['1.0', '2.0-beta', false],
  ['1', '2.0.0.0.0', false],
  ['1', '', false],
])('version %j counts as older than %j: %s', (a, b, older) => {
  expect(isVersionOlder(a, b)).toBe(older);
});

test('invalid fields of a policy are dropped', () => {
  // Each field tests another rule: spaces are trimmed, 'soon' is no version, the address lacks
  // https, and the German text is blank. `latest` is left out altogether.
  const raw = {
    min_supported: ' 2.0 ',
    recommended: 'soon',
    download_url: 'http://x',
    message: { en: ' Hi ', de: ' ' },
  };
  const policy = parseClientPolicy(raw)!;
  expect(policy).toEqual({
    min_supported: '2.0',
    recommended: null,
    latest: null,
    download_url: null,
    message: { de: null, en: 'Hi' },
  });
  // An array is rejected as a whole, unlike a policy with single bad fields.
  expect(parseClientPolicy([])).toBeNull();
  expect(policyMessage(policy, 'de')).toBe('Hi');
  // The minimum itself is still supported: 1.9 is below 2.0 and blocked, 2.0 passes.
  expect(['1.9', '2.0'].map((version) => clientPolicyVerdict(policy, version))).toEqual(['blocked', 'ok']);
});

test('only a 426 response with the code for an outdated client contains a policy', () => {
  // The code may also be nested under `detail`. Without a policy in the body, the result has null
  // fields but isn't null itself.
  expect(outdatedPolicyFrom426(426, { detail: { code: 'client_outdated' } })).toMatchObject({
    min_supported: null,
  });
  expect(outdatedPolicyFrom426(426, { error: 'other' })).toBeNull();
  expect(outdatedPolicyFrom426(403, { error: 'client_outdated' })).toBeNull();
});

// The base below ends in a slash, which is removed before the comparison. After the base, a URL
// must end or go on with / or ?, which rules out api.tester although it starts with the same
// characters.
test.each([
  ['https://api.test', true],
  ['https://api.test/x', true],
  ['https://api.test?x', true],
  ['https://api.tester/x', false],
  ['https://api.test/public/bolm/client-policy', false],
])('%s counts as a request to the service: %s', (url, ours) => {
  expect(isApiRequest(url, 'https://api.test/')).toBe(ours);
});

// Names match in any case, so an existing `a` keeps its value 0 and no `A` is added. A list of
// pairs stays a list, and missing headers become an object.
test.each([
  [undefined, { A: '1' }],
  [{ a: '0' }, { a: '0' }],
  [[['a', '0']], [['a', '0']]],
  [
    [['b', '0']],
    [
      ['b', '0'],
      ['A', '1'],
    ],
  ],
] as [HeadersInit | undefined, HeadersInit][])(
  'a header is added unless it is already in %j',
  (headers, expected) => {
    expect(withHeaderIfMissing({ headers }, 'A', '1').headers).toEqual(expected);
  },
);

describe('on the page', () => {
  const sent: [string, Headers][] = [];
  let answer: () => Response;
  const original = globalThis.fetch;

  beforeEach(() => {
    sent.length = 0;
    // After the first test, fetch is the installed wrapper. Assigning the fake again would remove
    // that wrapper for good, because `installClientPolicyFetch` wraps fetch only once per module
    // load.
    if (globalThis.fetch !== original) return;
    globalThis.fetch = async (input, init) => {
      sent.push([String(input), new Headers(init?.headers)]);
      // Looked up on each call, so a test can change the answer between requests.
      return answer();
    };
    installClientPolicyFetch({
      apiBase: 'https://api.test',
      platform: 'mac',
      version: '2.0.0',
      lang: () => 'en',
    });
  });

  afterEach(() => vi.restoreAllMocks());

  // Returns a function, because the body of a `Response` can be read only once and each request
  // needs a new one.
  const policyAnswer = (policy: object) => () => Response.json({ platforms: { mac: policy } });

  test('requests contain the client’s version, except for the policy request', async () => {
    answer = policyAnswer({ recommended: '2.1' });
    await fetch('https://api.test/x');
    // The first refresh passes because the last one starts at minus infinity. The second comes 1
    // ms before the 600,000 ms are over and sends nothing. The third is forced, so two policy
    // requests are expected.
    await refreshClientPolicy({ now: 0 });
    await refreshClientPolicy({ now: 599_999 });
    await refreshClientPolicy({ force: true, now: 599_999 });
    // The base address has 16 characters, so the slice leaves just the path.
    expect(
      sent.map(([url, headers]) => [url.slice(16), headers.get('X-Bolm-Client'), headers.get('X-Bolm-Lang')]),
    ).toEqual([
      ['/x', 'mac/2.0.0', 'en'],
      ['/public/bolm/client-policy', null, null],
      ['/public/bolm/client-policy', null, null],
    ]);
    expect(getClientPolicy().verdict).toBe('hint');
  });

  test('a refused client stays locked until a new policy supports its version', async () => {
    answer = () => Response.json({ error: 'client_outdated', policy: {} }, { status: 426 });
    expect((await fetch('https://api.test/x')).status).toBe(426);
    // The wrapper returns the response without waiting for the copy's body to be read, so the
    // verdict may change slightly later.
    await vi.waitFor(() => expect(getClientPolicy().verdict).toBe('blocked'));
    // A failed request leaves the stored policy and verdict untouched.
    answer = () => new Response('', { status: 500 });
    await refreshClientPolicy({ force: true });
    expect(getClientPolicy().verdict).toBe('blocked');
    answer = policyAnswer({ min_supported: '2.0.0' });
    // Has to be forced, since the previous refresh was only a moment ago. The verdict is then
    // worked out anew: 2.0.0 isn't older than 2.0.0, which lifts the lock.
    await refreshClientPolicy({ force: true });
    expect(getClientPolicy().verdict).toBe('ok');
  });
});

test('the hint for a version is shown once a day', () => {
  // Month 0 is January. One minute before midnight, so that the fourth call below, just a minute
  // later, falls on a new local day and hints again for the same version.
  const now = new Date(2026, 0, 5, 23, 59);
  const stored = { version: '2.1', day: localDayKey(now) };
  expect(stored.day).toBe('2026-01-05');
  expect([
    shouldHintUpdate(null, '2.1', now),
    shouldHintUpdate(stored, '2.1', now),
    shouldHintUpdate(stored, '2.2', now),
    shouldHintUpdate(stored, '2.1', new Date(2026, 0, 6)),
    shouldHintUpdate(null, null, now),
  ]).toEqual([true, false, true, true, false]);
});

test.each([
  [
    'before the click',
    { status: 'downloading', percent: 5 },
    { started: false },
    { busy: false, percent: null, label: 'Jetzt aktualisieren' },
  ],
  [
    'downloading',
    { status: 'downloading', percent: 41.5 },
    {},
    { busy: true, percent: 41.5, label: 'Wird geladen … 41.5 %' },
  ],
  ['ready', { status: 'ready' }, {}, { busy: true, label: 'Neu starten …' }],
  ['failed', { status: 'error' }, {}, { failed: true, busy: false, label: 'Download-Seite öffnen' }],
  ['nothing found', { status: 'none' }, { overdue: true }, { failed: true, label: 'Download-Seite öffnen' }],
  [
    'an installation that never quits',
    { status: 'ready' },
    { installing: true, overdue: true },
    { failed: true, busy: false, label: 'Download-Seite öffnen' },
  ],
  ['without an updater', null, { canUpdate: false }, { busy: false, label: 'Download-Seite öffnen' }],
] as const)('the lock screen shows the right state: %s', (_name, updater, own, expected) => {
  // Each row overrides these defaults, which describe a clicked button on an app that can update
  // itself. `toMatchObject` compares only the fields that a row lists.
  expect(
    updateLockView(updater, { canUpdate: true, started: true, installing: false, overdue: false, ...own }),
  ).toMatchObject(expected);
});
