/*
 * Turns a user's second factor on and off and issues recovery codes. The state is kept on the
 * user: `secondFactorSince` is null while the factor is off, and `recoveryCodes` holds the unused
 * codes. Calling setup only returns what the page shows, and nothing changes until enable gets the
 * right code. Both disable and regenerate demand a proof through check first.
 */
import { type Accounts, DEMO_CODE } from './accounts';
import { ServiceError } from './http/errors';
import type { User } from './world/types';
import type { World } from './world/world';

const CODES = 10;
/**
 * Leaves out 0, 1, i, l and o, which are easily confused. Letters must stay lowercase, because
 * plain lowercases what people type.
 */
const SIGNS = '23456789abcdefghjkmnpqrstuvwxyz';
const SECRET = 'JBSWY3DPEHPK3PXPJBSWY3DPEHPK3PXP';

interface Proof {
  code?: string;
  password?: string;
}

/**
 * Makes "ABCD-efgh" and "abcd efgh" equal to "abcdefgh". Recovery codes are stored in this form.
 */
const plain = (code: string) => code.toLowerCase().replace(/[\s-]/g, '');

/** Draws something that looks like a QR code. Nobody scans it, because the demo's code is always the same. */
function picture(): string {
  const size = 29;
  let seed = 7;
  const dots: string[] = [];
  for (let at = 0; at < size * size; at++) {
    // The fixed seed yields the same picture every time. The product stays far below 2^53, so the
    // arithmetic is exact.
    seed = (seed * 48_271) % 2_147_483_647;
    const [x, y] = [at % size, Math.floor(at / size)];
    // Keeps 8 by 8 dots free in three corners: 7 for the eye and one as a gap.
    const corner = (a: number, b: number) => x >= a && x < a + 8 && y >= b && y < b + 8;
    if (seed % 2 && !corner(0, 0) && !corner(size - 8, 0) && !corner(0, size - 8))
      dots.push(`M${x} ${y}h1v1h-1z`);
  }
  // Each eye is three nested squares, and the even-odd fill rule turns the middle one into a hole.
  const eyes = [
    [0, 0],
    [size - 7, 0],
    [0, size - 7],
  ].map(([x, y]) => `M${x} ${y}h7v7h-7zm1 1v5h5v-5zm1 1h3v3h-3z`);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 ${size + 4} ${size + 4}"><path fill-rule="evenodd" d="${[...dots, ...eyes].join('')}"/></svg>`;
}

/** Manages two-factor sign-in with codes from an authenticator app, and with recovery codes. */
export class SecondFactor {
  constructor(
    private readonly world: World,
    private readonly accounts: Accounts,
  ) {}

  status(user: User) {
    // `passkeys` is missing when there are none, since spreading false adds nothing.
    return {
      totpEnabled: user.secondFactorSince !== null,
      enabledAt: user.secondFactorSince,
      available: true,
      recoveryCodesLeft: user.recoveryCodes.size,
      ...(user.passkeys.length > 0 && { passkeys: user.passkeys }),
    };
  }

  setup(user: User) {
    return {
      qrSvg: picture(),
      account: `Zavi (${user.email})`,
      secret: SECRET,
      secretGrouped: SECRET.match(/.{4}/g)!.join(' '),
    };
  }

  /**
   * Replaces the whole set, so earlier codes stop working. The returned codes have dashes, the
   * stored ones don't.
   */
  private newCodes(user: User): string[] {
    const sign = () => SIGNS[Math.floor(Math.random() * SIGNS.length)];
    const codes = Array.from({ length: CODES }, () => Array.from({ length: 16 }, sign).join(''));
    user.recoveryCodes = new Set(codes);
    return codes.map((code) => code.match(/.{4}/g)!.join('-'));
  }

  enable(user: User, code: string, signOutOthers: boolean) {
    if (plain(code) !== DEMO_CODE) throw new ServiceError(400, 'invalid_code', 'That code isn’t right.');
    user.secondFactorSince = this.world.now();
    const recoveryCodes = this.newCodes(user);
    if (!signOutOthers) return { recoveryCodes };
    // The new session must come after the sign-out, or it could be ended along with the others.
    this.accounts.signOutEverywhere(user);
    return { recoveryCodes, token: this.accounts.session(user).token };
  }

  private check(user: User, { code, password }: Proof) {
    // If a password is given, it alone decides. Otherwise delete both tests and uses up a recovery
    // code, as it returns true only for a code that was in the set. The demo code is tried first
    // and uses up none.
    const right =
      password === undefined
        ? plain(code ?? '') === DEMO_CODE || user.recoveryCodes.delete(plain(code ?? ''))
        : password === user.password;
    if (!right) throw new ServiceError(400, 'invalid_code', 'That isn’t right.');
  }

  disable(user: User, proof: Proof) {
    this.check(user, proof);
    user.secondFactorSince = null;
    user.recoveryCodes.clear();
  }

  regenerate(user: User, proof: Proof) {
    this.check(user, proof);
    return { recoveryCodes: this.newCodes(user) };
  }
}
