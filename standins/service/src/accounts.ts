/*
 * Keeps the state of sign-ins in memory and checks passwords and codes against it. `login` either
 * opens a session or throws an error with a challenge token, which `verifySecondFactor` or
 * `passkeyCode` then accepts. Passkeys take two steps: a code is issued for the hash of a verifier
 * and later redeemed once with the verifier itself. The maps hold user ids and the users live in
 * `World`, so each check looks the user up again. Refusals are thrown as `ServiceError` with a
 * status and a code.
 */
import { createHash } from 'node:crypto';
import { ServiceError } from './http/errors';
import type { User } from './world/types';
import type { World } from './world/world';

/** The only valid code, both for authenticator apps and for e-mails. */
export const DEMO_CODE = '123456';

/**
 * Applies to second-factor codes and to e-mail codes, which are counted separately.
 */
const ATTEMPTS = 5;
/**
 * Five minutes, which `login` reports as 300 seconds. Passkey tickets last equally long.
 */
const CHALLENGE_MS = 300_000;
const LOCK_MS = 15 * 60_000;
const RESEND_MS = 60_000;
const PASSKEY_CODE_MS = 120_000;

interface Challenge {
  userId: string;
  expires: number;
}

/**
 * Describes both one-time codes and tickets. `codeChallenge` is the base64url form of the SHA-256
 * hash of the client's verifier.
 */
interface PasskeyCode {
  userId: string;
  codeChallenge: string;
  expires: number;
}

/** Handles sign-in, sessions and the confirmation of e-mail addresses. */
export class Accounts {
  /**
   * Session token → user id. A user can have several sessions.
   */
  private readonly sessions = new Map<string, string>();
  private readonly challenges = new Map<string, Challenge>();
  private readonly passkeyCodes = new Map<string, PasskeyCode>();
  private readonly tickets = new Map<string, PasskeyCode>();
  /** User id → number of wrong second-factor codes, and the time until which the account is locked. */
  private readonly wrong = new Map<string, { count: number; lockedUntil: number }>();
  /**
   * User id → time of the last e-mail, and the number of wrong codes since then.
   */
  private readonly mail = new Map<string, { sentAt: number; wrong: number }>();

  constructor(
    private readonly world: World,
    /** Called with the token of each session that ends. */
    private readonly onEnd: (token: string) => void,
  ) {}

  userOf(token: string | null): User | null {
    return this.world.users.get(this.sessions.get(token ?? '') ?? '') ?? null;
  }

  /**
   * The token is removed first, so `userOf` no longer accepts it when `onEnd` runs.
   */
  signOut(token: string) {
    this.sessions.delete(token);
    this.onEnd(token);
  }

  signOutEverywhere(user: User) {
    // A Map allows the current entry to be deleted during iteration, so `signOut` can be called
    // without copying the tokens first.
    for (const [token, userId] of this.sessions) if (userId === user.id) this.signOut(token);
  }

  session(user: User) {
    const token = this.world.secret();
    this.sessions.set(token, user.id);
    return {
      token,
      refresh_token: this.world.secret(),
      user: {
        id: user.id,
        email: user.email,
        firstName: user.firstName,
        lastName: user.lastName,
        emailVerified: user.emailVerified,
      },
    };
  }

  /**
   * An unknown address and a wrong password give the same error, so this answer doesn't tell which
   * of them was wrong. The lock is checked only after the password.
   */
  login(email: string, password: string) {
    const user = this.world.userByEmail(email);
    if (!user || user.password !== password) {
      throw new ServiceError(401, 'invalid_credentials', 'Email or password is incorrect.');
    }
    if (!user.secondFactorSince) return this.session(user);
    this.refuseLocked(user.id);
    const challengeToken = this.world.secret();
    this.challenges.set(challengeToken, { userId: user.id, expires: Date.now() + CHALLENGE_MS });
    // The second step is announced as an error, and its details carry the token that the client
    // must send back with the code.
    throw new ServiceError(401, 'two_factor_required', 'Please confirm the sign-in.', {
      challengeToken,
      methods: ['totp', 'recovery', ...(user.passkeys.length ? ['passkey'] : [])],
      expiresIn: CHALLENGE_MS / 1000,
    });
  }

  private refuseLocked(userId: string) {
    if ((this.wrong.get(userId)?.lockedUntil ?? 0) > Date.now()) {
      throw new ServiceError(429, 'two_factor_locked', 'Too many wrong codes.', { attemptsLeft: 0 });
    }
  }

  /**
   * Doesn't use up the challenge, so after a wrong code the client can try again with the same
   * token until it expires.
   */
  private challenged(token: string): User {
    const challenge = this.challenges.get(token);
    const user = this.world.users.get(challenge?.userId ?? '');
    if (!challenge || !user || challenge.expires < Date.now()) {
      throw new ServiceError(401, 'challenge_expired', 'The sign-in has expired.');
    }
    return user;
  }

  verifySecondFactor(challengeToken: string, typed: string) {
    const user = this.challenged(challengeToken);
    this.refuseLocked(user.id);
    // People type codes in groups: `ABCD-12 34` becomes `abcd1234`. Recovery codes must be stored
    // in this form to match.
    const code = typed.toLowerCase().replace(/[\s-]/g, '');
    // `delete` returns whether the code was in the set, so a recovery code is checked and used up
    // in one step.
    if (code === DEMO_CODE || user.recoveryCodes.delete(code)) {
      this.wrong.delete(user.id);
      this.challenges.delete(challengeToken);
      return this.session(user);
    }
    // The first four wrong codes leave 4, 3, 2 and 1 attempts. The fifth locks the account for 15
    // minutes and resets the count, so five new attempts follow the lock. The count belongs to the
    // user, so a new challenge doesn't reset it.
    const count = (this.wrong.get(user.id)?.count ?? 0) + 1;
    const locked = count >= ATTEMPTS;
    this.wrong.set(user.id, { count: locked ? 0 : count, lockedUntil: locked ? Date.now() + LOCK_MS : 0 });
    // Throws the error for a locked account, so the fifth wrong code doesn't reach the line below.
    if (locked) this.refuseLocked(user.id);
    throw new ServiceError(401, 'invalid_code', 'That code isn’t right.', { attemptsLeft: ATTEMPTS - count });
  }

  /** Creates the one-time code that the passkey page returns. Only the client with the matching verifier can use it. */
  passkeyCode(codeChallenge: string, challengeToken: string | null, outcome: 'code' | 'late'): string {
    // Without a challenge, the first user who has a passkey and no second factor is taken.
    const user = challengeToken
      ? this.challenged(challengeToken)
      : [...this.world.users.values()].find((one) => one.passkeys.length && !one.secondFactorSince);
    if (!user) throw new ServiceError(401, 'passkey_unknown', 'No account has this passkey.');
    const code = this.world.secret();
    // `late` creates a code that has already expired, so redeeming it fails with `code_expired`.
    const expires = outcome === 'late' ? 0 : Date.now() + PASSKEY_CODE_MS;
    this.passkeyCodes.set(code, { userId: user.id, codeChallenge, expires });
    return code;
  }

  /** Creates a ticket with which the passkey page can add a passkey to this account. */
  passkeyTicket(user: User, codeChallenge: string): string {
    const ticket = this.world.secret();
    this.tickets.set(ticket, { userId: user.id, codeChallenge, expires: Date.now() + CHALLENGE_MS });
    return ticket;
  }

  /** Exchanges a ticket for the one-time code that the passkey page returns. */
  ticketCode(ticket: string, outcome: 'code' | 'late'): string {
    const entry = this.tickets.get(ticket);
    // Removed before the checks, so a ticket can be presented only once.
    this.tickets.delete(ticket);
    if (!entry || entry.expires < Date.now())
      throw new ServiceError(401, 'flow_expired', 'That took too long.');
    const code = this.world.secret();
    const expires = outcome === 'late' ? 0 : Date.now() + PASSKEY_CODE_MS;
    // `expires` must follow the spread, or the code would inherit the expiry of the ticket.
    this.passkeyCodes.set(code, { ...entry, expires });
    return code;
  }

  exchangePasskey(code: string, verifier: string) {
    return this.session(this.redeemPasskeyCode(code, verifier));
  }

  /**
   * The code is deleted before it is checked, so an attempt with a wrong verifier uses it up as
   * well.
   */
  redeemPasskeyCode(code: string, verifier: string): User {
    const entry = this.passkeyCodes.get(code);
    this.passkeyCodes.delete(code);
    if (!entry || entry.expires < Date.now()) {
      throw new ServiceError(401, 'code_expired', 'That took too long.');
    }
    // This is the S256 method of PKCE: the hash was given when the code was requested, and the
    // verifier is shown only now.
    const challenge = createHash('sha256').update(verifier).digest('base64url');
    const user = this.world.users.get(entry.userId);
    if (challenge !== entry.codeChallenge || !user) {
      throw new ServiceError(401, 'invalid_grant', 'The passkey didn’t work.');
    }
    return user;
  }

  emailStatus(user: User) {
    const sentAt = this.mail.get(user.id)?.sentAt ?? 0;
    // Without an e-mail so far, this is a time in 1970, so the answer is null and sending is
    // allowed at once.
    const again = sentAt + RESEND_MS;
    return {
      verified: user.emailVerified,
      email: user.email,
      resend_available_at: again > Date.now() ? new Date(again).toISOString() : null,
    };
  }

  sendMail(user: User) {
    if (user.emailVerified) throw new ServiceError(409, 'already_verified', 'Already confirmed.');
    // If the last e-mail went out 20.5 seconds ago, 39,500 ms are left and `retry_after` is 40.
    // Rounding up keeps a client that waits this long from being too early.
    const left = (this.mail.get(user.id)?.sentAt ?? 0) + RESEND_MS - Date.now();
    if (left > 0) {
      throw new ServiceError(429, 'too_soon', 'Please wait a moment.', {
        retry_after: Math.ceil(left / 1000),
      });
    }
    // A new e-mail also resets the wrong codes, which is the way out of `too_many_attempts`.
    this.mail.set(user.id, { sentAt: Date.now(), wrong: 0 });
    return this.emailStatus(user);
  }

  confirmMail(user: User, code: string) {
    if (user.emailVerified) throw new ServiceError(409, 'already_verified', 'Already confirmed.');
    const mail = this.mail.get(user.id) ?? { sentAt: 0, wrong: 0 };
    // Checked before the code, so after five wrong codes even the correct one is refused until
    // another e-mail is sent.
    if (mail.wrong >= ATTEMPTS) throw new ServiceError(429, 'too_many_attempts', 'Request a new code.');
    if (code !== DEMO_CODE) {
      this.mail.set(user.id, { ...mail, wrong: mail.wrong + 1 });
      throw new ServiceError(400, 'invalid_code', 'This code is not correct.');
    }
    user.emailVerified = true;
    return this.emailStatus(user);
  }

  changeMail(user: User, email: string) {
    const wanted = email.trim().toLowerCase();
    if (this.world.userByEmail(wanted)) {
      throw new ServiceError(409, 'email_taken', 'This address already has an account.');
    }
    // Comes before the change because it throws if the address is confirmed or the last e-mail is
    // too recent, and the old address must then stay. Its answer still holds the old address, so
    // the return value replaces it.
    const answer = this.sendMail(user);
    user.email = wanted;
    return { ...answer, email: wanted };
  }

  register(input: { firstName: string; lastName: string; email: string; password: string }): User {
    const email = input.email.trim().toLowerCase();
    if (this.world.userByEmail(email)) {
      throw new ServiceError(
        409,
        'email_taken',
        'Für diese Adresse gibt es schon ein Konto. / This address already has an account.',
      );
    }
    const id = this.world.id('user');
    // The spread comes first, so that the normalized address replaces the typed one. For the
    // handle, NFD separates accents from their letters: `Zoë` gives `zoe`, a name without Latin
    // letters or digits gives `person`, and the end of the id follows.
    const user: User = {
      ...input,
      id,
      email,
      handle: `${
        input.firstName
          .normalize('NFD')
          .toLowerCase()
          .replace(/[^a-z\d]/g, '') || 'person'
      }-${id.slice(-3)}`,
      gender: null,
      timezone: null,
      emailVerified: false,
      secondFactorSince: null,
      recoveryCodes: new Set(),
      passkeys: [],
      exports: [],
      currentOrg: null,
      settings: {},
    };
    this.world.users.set(id, user);
    // Registration counts as the first e-mail, so another one can be requested only after a
    // minute.
    this.mail.set(id, { sentAt: Date.now(), wrong: 0 });
    return user;
  }
}
