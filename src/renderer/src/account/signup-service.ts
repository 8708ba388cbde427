/*
 * Sends the requests for sign-up, password reset and invitations, and checks most of the answers
 * before passing them on. Requests go through `signupFetch`, which reports a missing answer as a
 * `SignupError` of the kind `network`; the callers turn bad statuses into other kinds.
 * `registerAccount` needs the current version of the terms before it can register, and afterwards
 * records the consent separately if the answer doesn't confirm it. Callers choose their text by
 * `kind` and may show `message`, which carries the service's explanation if there is one.
 */
import { type Fields, recordOf } from 'bolm-ui/fields';
import { RESPONSE_TIMEOUT_MS } from '@/lib/api/timeout';
import { profileEmailVerified } from './auth-answer';

type SignupErrorKind = 'network' | 'legal' | 'closed' | 'exists' | 'invalid' | 'other';

export class SignupError extends Error {
  override readonly name = 'SignupError';
  constructor(
    readonly kind: SignupErrorKind,
    message = '',
  ) {
    super(message);
  }
}

interface SignupRequest {
  name: string;
  email: string;
  password: string;
  locale: 'de' | 'en';
  ageConfirmed: boolean;
}

interface NewAccount {
  token: string;
  refreshToken: string | null;
  emailVerified: boolean | null;
}

export interface InvitationInfo {
  /** `pending`, `expired`, `revoked`, `accepted`, or a status that this version doesn't know. */
  status: string;
  email: string;
  org_name: string;
  invited_by?: string | null;
  role: string;
  expires_at?: string | null;
  /** Whether an account with the invited address exists. */
  user_exists: boolean;
}

/**
 * A body that isn't JSON goes to `recordOf` as null instead of throwing. A refusal with an HTML
 * page thus keeps the kind that its status gives it.
 */
const answerOf = async (response: Response) => recordOf(await response.json().catch(() => null));

/** Returns the service's explanation of a refusal. Validation errors are sent as a list. */
async function answerErrorText(response: Response): Promise<string> {
  const answer = await answerOf(response);
  const detail = answer.detail ?? answer.message;
  if (typeof detail === 'string') return detail;
  // A list gives the `msg` of its first entry, and an object its `message`: `{ detail: [{ msg:
  // 'Too short' }] }` becomes "Too short". Other shapes give an empty text, which leaves the
  // wording to the caller.
  const text = Array.isArray(detail) ? recordOf(detail[0]).msg : recordOf(detail).message;
  return typeof text === 'string' ? text : '';
}

async function signupFetch(url: string, init?: RequestInit): Promise<Response> {
  try {
    return await fetch(url, { ...init, signal: AbortSignal.timeout(RESPONSE_TIMEOUT_MS) });
  } catch {
    // A timeout and a failed connection look the same to callers. Statuses such as 404 or 500
    // don't end up here, as `fetch` resolves for them.
    throw new SignupError('network');
  }
}

const post = (url: string, body: Fields, token?: string) =>
  signupFetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
  });

async function fetchTermsVersion(apiBase: string): Promise<number> {
  const response = await signupFetch(`${apiBase}/legal/versions/terms`);
  // A refusal and an answer without a numeric version both end as `legal`. This happens before the
  // registration, so no account has been created yet.
  const version = response.ok ? (await answerOf(response)).currentVersion : null;
  if (typeof version !== 'number') throw new SignupError('legal');
  return version;
}

/**
 * Statuses that aren't listed, such as 500, become `other`.
 */
const REFUSALS: Record<number, SignupErrorKind> = { 403: 'closed', 409: 'exists', 422: 'invalid' };

export async function registerAccount(apiBase: string, request: SignupRequest): Promise<NewAccount> {
  const version = await fetchTermsVersion(apiBase);
  const response = await post(`${apiBase}/auth/register`, {
    name: request.name.trim(),
    email: request.email.trim().toLowerCase(),
    password: request.password,
    acceptedTerms: version,
    ageConfirmed: request.ageConfirmed,
    locale: request.locale,
  });
  if (!response.ok) {
    throw new SignupError(REFUSALS[response.status] ?? 'other', await answerErrorText(response));
  }
  const answer = await answerOf(response);
  const { token, refresh_token, legalAccepted } = answer;
  // Without a token there is no session to hand over, even though the status reported success.
  if (typeof token !== 'string' || !token) throw new SignupError('other');
  // Only a list that names `terms` counts as confirmation. If the field is missing or has another
  // form, the consent is sent again with the version that was fetched above.
  if (!Array.isArray(legalAccepted) || !legalAccepted.includes('terms')) {
    await acceptTermsWithRetry(apiBase, token, version, request.locale);
  }
  return {
    token,
    refreshToken: typeof refresh_token === 'string' ? refresh_token : null,
    emailVerified: profileEmailVerified(answer),
  };
}

/** Tries twice. The account exists already, so a failure here must not fail the sign-up. */
async function acceptTermsWithRetry(apiBase: string, token: string, version: number, locale: string) {
  for (let attempt = 0; attempt < 2; attempt++) {
    const body = { document_type: 'terms', version, locale };
    // A lost connection counts as a failed attempt, just like a refusal, so the loop goes on
    // instead of throwing.
    const response = await post(`${apiBase}/legal/accept`, body, token).catch(() => null);
    if (response?.ok) return;
  }
  console.warn('[bolm] AGB-Zustimmung konnte nicht gespeichert werden');
}

export async function requestPasswordReset(apiBase: string, email: string): Promise<void> {
  const response = await post(`${apiBase}/auth/password-reset/request`, {
    email: email.trim().toLowerCase(),
  });
  if (response.ok) return;
  // Here 400 also means that the address was refused, unlike in `REFUSALS`, where it would become
  // `other`.
  const kind = response.status === 400 || response.status === 422 ? 'invalid' : 'other';
  throw new SignupError(kind, await answerErrorText(response));
}

/** Returns null if the service doesn't know the invitation. */
export async function fetchInvitationInfo(apiBase: string, token: string): Promise<InvitationInfo | null> {
  // Encoded because characters such as `&` or `+` in the token would otherwise change the query.
  const response = await signupFetch(`${apiBase}/orgs/invitations/info?token=${encodeURIComponent(token)}`);
  if (response.status === 404) return null;
  if (!response.ok) throw new SignupError('other', await answerErrorText(response));
  return response.json();
}
