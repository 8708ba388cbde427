import { translate } from '@/lib/texts/translate';
import { getPlatformConfig } from '@/store/state';
import { AuthError } from '../auth-service';

/**
 * Returns the address and token for the security endpoints, which don't depend on the workspace or the organisation.
 */
export function authAccess(): { apiBase: string; token: string } | null {
  const { apiBase, token } = getPlatformConfig() ?? {};
  return apiBase && token ? { apiBase, token } : null;
}

const ERROR_KEYS = {
  invalid_code: 'security.err.invalid',
  two_factor_locked: 'security.err.locked',
  setup_expired: 'security.err.expired',
  network: 'error.network',
} as const;

export function securityErrorText(failure: unknown): string {
  const code = failure instanceof AuthError ? failure.code : '';
  return translate(
    Object.hasOwn(ERROR_KEYS, code) ? ERROR_KEYS[code as keyof typeof ERROR_KEYS] : 'security.err.other',
  );
}
