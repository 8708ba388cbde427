/*
 * Turns the status and the decoded body of a sign-in response into one of three results: a
 * session, a second-factor challenge or an error. Each field is checked by type before use, so a
 * malformed body ends as an error and doesn't throw. The session is tried first, then the
 * challenge, and whatever is left is an error.
 */
import { type Fields, recordOf } from 'bolm-ui/fields';
export type SecondFactor = 'totp' | 'recovery' | 'passkey';

export interface AuthSession {
  token: string;
  refreshToken: string | null;
  emailVerified: boolean | null;
  email: string | null;
  raw: Record<string, unknown>;
}

interface TwoFactorChallenge {
  challengeToken: string;
  methods: SecondFactor[];
  /** In seconds. */
  expiresIn: number;
}

export interface AuthFailure {
  /** HTTP status; 0 if no response came. */
  status: number;
  /**
   * The service's own code if it sent one, otherwise one derived from the status.
   */
  code: string;
  message: string;
  /** How many more attempts the service allows. */
  attemptsLeft?: number;
}

export type AuthResult =
  | { kind: 'session'; session: AuthSession }
  | ({ kind: 'twoFactor' } & TwoFactorChallenge)
  | ({ kind: 'error' } & AuthFailure);

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

const isSecondFactor = (method: unknown): method is SecondFactor =>
  method === 'totp' || method === 'recovery' || method === 'passkey';

/** Returns whether the e-mail address is verified; null if the response doesn't say. */
export function profileEmailVerified(answer: Fields): boolean | null {
  const { emailVerified } = recordOf(answer.user);
  return typeof emailVerified === 'boolean' ? emailVerified : null;
}

/**
 * Covers responses without a code: 503 gives 'server', while 404, or a 200 without a token, gives
 * 'failed'.
 */
function codeOfStatus(status: number): string {
  if (status === 401) return 'invalid_credentials';
  if (status === 429) return 'rate_limited';
  return status >= 500 ? 'server' : 'failed';
}

export function parseAuthResponse(status: number, data: unknown): AuthResult {
  const answer = recordOf(data);
  if (status >= 200 && status < 300 && typeof answer.token === 'string' && answer.token) {
    const session: AuthSession = {
      token: answer.token,
      refreshToken: textOrNull(answer.refresh_token),
      emailVerified: profileEmailVerified(answer),
      email: textOrNull(recordOf(answer.user).email),
      raw: answer,
    };
    return { kind: 'session', session };
  }
  // The status isn't checked here, so a challenge is recognised with 401 as well as with 200.
  const detail = recordOf(answer.detail);
  if (detail.code === 'two_factor_required' && typeof detail.challengeToken === 'string') {
    return {
      kind: 'twoFactor',
      challengeToken: detail.challengeToken,
      methods: Array.isArray(detail.methods) ? detail.methods.filter(isSecondFactor) : ['totp', 'recovery'],
      expiresIn: typeof detail.expiresIn === 'number' ? detail.expiresIn : 300,
    };
  }
  // `detail` may be the message itself or an object with `code` and `message`; without either, the
  // message is empty.
  return {
    kind: 'error',
    status,
    code: textOrNull(detail.code) ?? codeOfStatus(status),
    message: textOrNull(answer.detail) ?? textOrNull(detail.message) ?? '',
    ...(typeof detail.attemptsLeft === 'number' && { attemptsLeft: detail.attemptsLeft }),
  };
}
