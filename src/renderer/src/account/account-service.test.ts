/*
 * Tests sign-in, two-factor, PKCE and sign-up code against a replaced `fetch`, so no request
 * leaves the process. A test passes `serve` a queue of answers per path, calls the service, and
 * then checks the result or the recorded requests. The order within a queue matters, because each
 * request uses up one entry. Response parsing, code recognition and PKCE are tested directly,
 * without `serve`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { parseAuthResponse } from './auth-answer';
import { getTwoFactorStatus, loginWithPassword } from './auth-service';
import { makePkcePair } from './pkce';
import { registerAccount, requestPasswordReset } from './signup-service';
import { classifyTwoFactorCode } from './two-factor-code';

// Puts the real `fetch` back, so that a test can't use up answers left over from the one before.
afterEach(() => vi.unstubAllGlobals());

/** Stubs `fetch` with responses by path, in turn; null stands for a network failure. Returns the list of requests. */
function serve(answers: Record<string, ([number, unknown?] | null)[]>) {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const path = url.replace('https://api.example', '');
    // `trim` removes the space left behind when there is no body: a GET is recorded as just
    // '/auth/2fa/status'.
    asked.push(`${path} ${init?.body ?? ''}`.trim());
    // Takes the entry out of the caller's array. An unlisted path or a used-up queue gives
    // undefined, which fails like null does.
    const answer = answers[path]?.shift();
    if (!answer) throw new TypeError('Failed to fetch');
    const [status, body] = answer;
    // Strings are sent as they are, which lets a test answer with HTML; anything else becomes
    // JSON, and a missing body becomes '{}'.
    return new Response(typeof body === 'string' ? body : JSON.stringify(body ?? {}), { status });
  });
  return asked;
}

const base = 'https://api.example';

test('sign-in responses are read as a session, a second factor or an error', () => {
  // Gives false for a session or a challenge, so a wrong kind also fails the comparison.
  const error = (status: number, data: unknown) => {
    const result = parseAuthResponse(status, data);
    return result.kind === 'error' && [result.code, result.message, result.attemptsLeft];
  };
  expect(error(401, null)).toEqual(['invalid_credentials', '', undefined]);
  expect(error(429, {})).toEqual(['rate_limited', '', undefined]);
  expect(error(503, { detail: 'Wartung' })).toEqual(['server', 'Wartung', undefined]);
  // 0 attempts left must survive as a number and not be dropped as a falsy value.
  expect(error(401, { detail: { code: 'invalid_code', attemptsLeft: 0 } })).toEqual(['invalid_code', '', 0]);
  // An empty token makes no session, even with status 200.
  expect(error(200, { token: '' })).toEqual(['failed', '', undefined]);

  const detail = { code: 'two_factor_required', challengeToken: 'c' };
  expect(parseAuthResponse(401, { detail })).toEqual({
    kind: 'twoFactor',
    challengeToken: 'c',
    methods: ['totp', 'recovery'],
    expiresIn: 300,
  });
  // A challenge counts with a success status too, and the unknown method 'sms' is filtered out.
  expect(parseAuthResponse(200, { detail: { ...detail, methods: ['sms', 'passkey'] } })).toMatchObject({
    methods: ['passkey'],
  });
  expect(
    parseAuthResponse(200, { token: 't', user: { email: 'a@b.example', emailVerified: false } }),
  ).toMatchObject({
    kind: 'session',
    session: { token: 't', refreshToken: null, emailVerified: false, email: 'a@b.example' },
  });
});

test('an HTML page or a missing response is never taken for a sign-in', async () => {
  const asked = serve({ '/auth/login': [[502, '<html>'], null], '/auth/2fa/status': [[401]] });
  // An HTTP error resolves to an error result here, while the missing response below rejects. The
  // extra slashes after the base must be gone, or the stub wouldn't find the path.
  expect(await loginWithPassword(`${base}//`, ' Mira@Example.com ', ' p w ')).toMatchObject({
    code: 'server',
  });
  // The address is trimmed and lowercased, but the password keeps its spaces.
  expect(asked[0]).toBe('/auth/login {"email":"mira@example.com","password":" p w "}');
  await expect(loginWithPassword(base, 'a@b', 'secret')).rejects.toMatchObject({
    status: 0,
    code: 'network',
  });
  await expect(getTwoFactorStatus(base, 't')).rejects.toMatchObject({ code: 'invalid_credentials' });
});

test('a status without passkeys has an empty list, and an unreadable status is an error', async () => {
  const passkey = { id: 'p', name: 'Mac', createdAt: '2026-01-01T00:00:00Z' };
  const status = { totpEnabled: false, available: true, recoveryCodesLeft: 0 };
  const answers = [status, { ...status, passkeys: [passkey] }, '<html>'];
  serve({ '/auth/2fa/status': answers.map((answer) => [200, answer]) });
  expect(await getTwoFactorStatus(base, 't')).toMatchObject({ ...status, passkeys: [] });
  expect((await getTwoFactorStatus(base, 't')).passkeys).toMatchObject([passkey]);
  // The third answer has status 200 but isn't JSON.
  await expect(getTwoFactorStatus(base, 't')).rejects.toMatchObject({ code: 'failed' });
});

test('typed codes are recognised as one-time or recovery codes', () => {
  // The fourth code ends in 0 where the third ends in 9, and that alone makes it no recovery code.
  const kinds = ['123 456', '12-34-56', 'ABCD-efgh-2345-6789', 'abcd-efgh-2345-6780', '12345', ''];
  expect(kinds.map(classifyTwoFactorCode)).toEqual(['totp', 'totp', 'recovery', null, null, null]);
});

test('the PKCE challenge is the hash of the verifier', async () => {
  // The example of RFC 7636, appendix B.
  const bytes = Uint8Array.from(Buffer.from('dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk', 'base64url'));
  // The verifier takes 32 bytes: the two extra ones here are ignored, and the 31 below are
  // refused.
  expect(await makePkcePair(Uint8Array.of(...bytes, 1, 2))).toEqual({
    verifier: 'dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk',
    challenge: 'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
  });
  await expect(makePkcePair(bytes.subarray(1))).rejects.toThrow('pkce');
});

const person = {
  name: ' Mia ',
  email: ' Mia@B.example',
  password: 'p',
  locale: 'de',
  ageConfirmed: true,
} as const;

test('a sign-up succeeds even if the consent to the terms can’t be stored', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const terms: [number, unknown] = [200, { currentVersion: 7 }];
  const asked = serve({
    '/legal/versions/terms': [terms, terms],
    '/auth/register': [
      [200, { token: 't', user: { emailVerified: false } }],
      [200, { token: 'u', legalAccepted: ['terms'] }],
    ],
    '/legal/accept': [null, [500]],
  });
  expect(await registerAccount(base, person)).toEqual({
    token: 't',
    refreshToken: null,
    emailVerified: false,
  });
  // Both requests come from the first sign-up: one fails on the network, the other with 500.
  expect(asked.filter((request) => request.startsWith('/legal/accept'))).toHaveLength(2);
  expect(warn).toHaveBeenCalledOnce();
  // The body follows the first space of the entry, so the rest is joined again in case it contains
  // spaces.
  expect(JSON.parse(asked[1]?.split(' ').slice(1).join(' ') ?? '')).toMatchObject({
    name: 'Mia',
    email: 'mia@b.example',
    acceptedTerms: 7,
  });
  await registerAccount(base, person);
  // Four requests for the first sign-up and two for the second, whose response already lists the
  // terms as accepted.
  expect(asked).toHaveLength(6);
});

// Each row holds the terms response, the register response, and the expected kind and message. The
// messages come from `detail` as a string, an object or a list.
test.each([
  [[200, { currentVersion: 'new' }], undefined, 'legal', ''],
  [[200, { currentVersion: 1 }], null, 'network', ''],
  [[200, { currentVersion: 1 }], [403, { detail: 'Zu' }], 'closed', 'Zu'],
  [[200, { currentVersion: 1 }], [409, { detail: { message: 'Gibt es' } }], 'exists', 'Gibt es'],
  [[200, { currentVersion: 1 }], [422, { detail: [{ msg: 'Kurz' }] }], 'invalid', 'Kurz'],
  [[200, { currentVersion: 1 }], [200, 'no json'], 'other', ''],
] as [[number, unknown], [number, unknown] | null, string, string][])(
  'a failed sign-up reports its cause: %j, %j',
  async (terms, register, kind, message) => {
    serve({ '/legal/versions/terms': [terms], '/auth/register': [register] });
    await expect(registerAccount(base, person)).rejects.toMatchObject({ kind, message });
  },
);

test('a password reset for an invalid address is refused', async () => {
  serve({ '/auth/password-reset/request': [[422]] });
  await expect(requestPasswordReset(base, 'x@')).rejects.toMatchObject({ kind: 'invalid' });
});
