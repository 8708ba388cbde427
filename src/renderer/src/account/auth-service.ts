/*
 * Sends the sign-in and security requests and turns their failures into `AuthError`. Every call
 * passes through `postAuthJson`. The sign-in calls then return an `AuthResult`, in which a wrong
 * password is a value, whereas the calls for a signed-in person go through `authRequest`, which
 * throws for any status outside 200 to 299. A missing response throws in both cases, so sign-in
 * callers have to handle a result and an exception.
 */
import { UNREADABLE } from '@/lib/api/api-error';
import { RESPONSE_TIMEOUT_MS } from '@/lib/api/timeout';
import { exactly, flag, id, list, number, orNull, record, text } from '@/lib/readers/reader';
import { type AuthFailure, type AuthResult, parseAuthResponse } from './auth-answer';

/** A failed call to the sign-in or security endpoints. */
export class AuthError extends Error implements AuthFailure {
  override readonly name = 'AuthError';
  readonly status: number;
  readonly code: string;
  readonly attemptsLeft?: number;

  constructor({ status, code, message, attemptsLeft }: AuthFailure) {
    // An empty message is replaced by the code, so a network failure has the message 'network'.
    super(message || code);
    this.status = status;
    this.code = code;
    if (attemptsLeft !== undefined) this.attemptsLeft = attemptsLeft;
  }
}

export interface PasskeyRecord {
  id: string;
  name: string;
  createdAt: string;
  lastUsedAt: string | null;
}

export interface TwoFactorStatus {
  totpEnabled: boolean;
  enabledAt: string | null;
  /** Whether an authenticator app can be set up. */
  available: boolean;
  recoveryCodesLeft: number;
  passkeys: PasskeyRecord[];
}

export interface TotpSetup {
  qrSvg: string;
  account: string;
  secret: string;
  /** The secret in groups, for reading aloud or typing. */
  secretGrouped: string;
}

/** How a signed-in person confirms their identity. */
type SecurityProof = { password: string } | { code: string };

interface AuthRequest {
  method?: 'GET' | 'POST' | 'PATCH' | 'DELETE';
  token?: string;
  lang?: string;
  body?: Record<string, unknown>;
}

/**
 * Text that isn't JSON, such as a proxy's HTML page, counts as an empty object. The status then
 * decides what the caller sees.
 */
function parsed(answer: string): unknown {
  try {
    return JSON.parse(answer);
  } catch {
    return {};
  }
}

async function postAuthJson(
  apiBase: string,
  path: string,
  { method = 'POST', token, lang, body }: AuthRequest = {},
): Promise<{ status: number; data: unknown }> {
  try {
    const response = await fetch(apiBase.replace(/\/+$/, '') + path, {
      method,
      headers: {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(lang && { 'Accept-Language': lang }),
      },
      body: body && JSON.stringify(body),
      signal: AbortSignal.timeout(RESPONSE_TIMEOUT_MS),
    });
    // Read inside the `try`, so a connection that breaks off or times out during the body is also
    // reported as 'network'.
    const answer = await response.text();
    return { status: response.status, data: parsed(answer) };
  } catch {
    throw new AuthError({ status: 0, code: 'network', message: '' });
  }
}

/**
 * The cast to `T` checks nothing. A success response with an unreadable body arrives as an empty
 * object, so a caller that depends on a field has to check it.
 */
async function authRequest<T>(apiBase: string, path: string, request?: AuthRequest): Promise<T> {
  const { status, data } = await postAuthJson(apiBase, path, request);
  if (status >= 200 && status < 300) return data as T;
  const result = parseAuthResponse(status, data);
  // A challenge has no error code to pass on, so it becomes 'failed' with the original status.
  throw new AuthError(result.kind === 'error' ? result : { status, code: 'failed', message: '' });
}

async function signIn(apiBase: string, path: string, body: Record<string, unknown>): Promise<AuthResult> {
  const { status, data } = await postAuthJson(apiBase, path, { body });
  return parseAuthResponse(status, data);
}

export const loginWithPassword = (apiBase: string, email: string, password: string) =>
  signIn(apiBase, '/auth/login', { email: email.trim().toLowerCase(), password });

export const verifyTwoFactor = (apiBase: string, challengeToken: string, code: string) =>
  signIn(apiBase, '/auth/2fa/verify', { challengeToken, code: code.trim() });

export const exchangePasskeyCode = (apiBase: string, code: string, codeVerifier: string) =>
  signIn(apiBase, '/auth/passkey/exchange', { code, codeVerifier });

/**
 * `totpEnabled` is read strictly as a boolean. A response without `passkeys` still counts and
 * gives an empty list.
 */
const readTwoFactorStatus = record<TwoFactorStatus>(
  {
    totpEnabled: exactly('boolean'),
    enabledAt: orNull(text),
    available: flag,
    recoveryCodesLeft: number,
    passkeys: list(record<PasskeyRecord>({ id, name: text, createdAt: text, lastUsedAt: orNull(text) }, {})),
  },
  {},
);

export async function getTwoFactorStatus(apiBase: string, token: string): Promise<TwoFactorStatus> {
  const answer = await authRequest(apiBase, '/auth/2fa/status', { method: 'GET', token });
  const status = readTwoFactorStatus(answer);
  // The request itself succeeded here, so `UNREADABLE` takes the place of the HTTP status.
  if (!status) throw new AuthError({ status: UNREADABLE, code: 'failed', message: '' });
  return status;
}

export const setupTotp = (apiBase: string, token: string) =>
  authRequest<TotpSetup>(apiBase, '/auth/2fa/totp/setup', { token, body: {} });

/**
 * The code is trimmed, as in `verifyTwoFactor`, so pasted spaces around it do no harm. The
 * response may contain a new token.
 */
export const enableTotp = (
  apiBase: string,
  token: string,
  code: string,
  signOutOthers: boolean,
  lang: string,
) =>
  authRequest<{ recoveryCodes: string[]; token?: string }>(apiBase, '/auth/2fa/totp/enable', {
    token,
    lang,
    body: { code: code.trim(), signOutOthers },
  });

/**
 * The proof is the whole body, holding either a password or a code, and is sent unchanged.
 */
export const disableTwoFactor = (apiBase: string, token: string, proof: SecurityProof, lang: string) =>
  authRequest<unknown>(apiBase, '/auth/2fa/disable', { token, lang, body: proof });

export const regenerateRecoveryCodes = (apiBase: string, token: string, proof: SecurityProof) =>
  authRequest<{ recoveryCodes: string[] }>(apiBase, '/auth/2fa/recovery-codes', { token, body: proof });

export const passkeyRegisterTicket = (apiBase: string, token: string, codeChallenge: string) =>
  authRequest<{ ticket: string }>(apiBase, '/auth/passkeys/register/ticket', {
    token,
    body: { codeChallenge },
  });

export const completePasskeyRegistration = (
  apiBase: string,
  token: string,
  registration: { code: string; codeVerifier: string; name: string },
  lang: string,
) =>
  authRequest<{ passkey: PasskeyRecord }>(apiBase, '/auth/passkeys/register/complete', {
    token,
    lang,
    body: registration,
  });

/**
 * Encodes the id so that it stays one path segment: 'a/b' becomes 'a%2Fb'.
 */
const passkeyPath = (id: string) => `/auth/passkeys/${encodeURIComponent(id)}`;

export const renamePasskey = (apiBase: string, token: string, id: string, name: string) =>
  authRequest<unknown>(apiBase, passkeyPath(id), { method: 'PATCH', token, body: { name } });

export const deletePasskey = (apiBase: string, token: string, id: string) =>
  authRequest<unknown>(apiBase, passkeyPath(id), { method: 'DELETE', token });
