/*
 * Holds the typed token and saves it through the service. The save runs inside the guard, which
 * supplies the consent hash, and inside an attempt, which provides the busy flag and the error.
 * This computer's own link to the app ends last, once the check has succeeded.
 */
import type { OnePasswordState } from '@shared/bolm-bridge';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getApi, getBridge } from '@/store/state';
import { useAttempt } from '@/ui/use-attempt';
import type { OnePasswordSetupProps } from './setup-props';

const FIELD = 'serviceAccountToken';

/** Connects 1Password with a token that the service stores. */
export function useTokenWay(
  { m, guard, onModule }: OnePasswordSetupProps,
  setState: (state: OnePasswordState) => void,
) {
  const [token, setToken] = useState('');
  const [accepted, setAccepted] = useState(false);
  const { busy, error, setError, attempt } = useAttempt();
  const isStored =
    m.local?.way === 'token' && m.fields.some(({ key, has_value }) => key === FIELD && has_value === true);

  /** Ends this computer's connection to 1Password, which a token replaces. Another account's connection stays. */
  const endLink = async () => {
    const link = getBridge()?.onePassword;
    const state = await link?.get().catch(() => null);
    if (state?.enabled && !state.otherUser) setState(await link!.disconnect());
  };

  const save = () => {
    const typed = token.trim();
    // An empty field is allowed if a token is stored. The request then contains no values, and the
    // service's answer is checked as usual.
    if (!typed && !isStored) return setError(translate('op.token.label'));
    attempt(async () => {
      await guard(async (hash) => {
        const values: Record<string, string> = typed ? { [FIELD]: typed } : {};
        const { module, check } = await getApi()!.saveModuleConfig(m.module_name, values, hash, {
          way: 'token',
        });
        // Cleared as soon as the service has answered, even if the check failed. The error thrown
        // below skips endLink, so a rejected token leaves the app link untouched.
        setToken('');
        onModule(module, check);
        setAccepted(check?.ok === true);
        if (!check?.ok) throw new Error(check?.error || translate('op.err.failed'));
        await endLink();
      });
    });
  };

  return {
    token,
    setToken,
    isStored,
    /** Whether the new token works and 1Password is still connected with it. */
    accepted: accepted && m.connected && m.local?.way === 'token',
    busy,
    error,
    save,
  };
}

export type TokenWay = ReturnType<typeof useTokenWay>;
