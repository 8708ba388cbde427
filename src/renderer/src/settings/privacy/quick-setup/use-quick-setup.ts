import { useEffect, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import { applySavedPrivacy } from '@/privacy/org-flags';
import { useLegalConsent } from '@/store/session/legal-consent';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useIsMounted } from '@/ui/use-is-mounted';
import { useLoad } from '@/ui/use-load';
import { applyPrivacyPatch } from '../changes';

type Phase = 'idle' | 'saving' | 'consent' | 'error';

/**
 * Switches on pseudonymisation and detection. If the person has to agree to the terms first, it continues after that.
 */
export function useQuickSetup(orgId: string | null, onDone: () => void) {
  const [settings, setSettings] = useState<PrivacySettings | null>(null);
  const [loadError, setLoadError] = useState<unknown>();
  const [phase, setPhase] = useState<Phase>('idle');
  const [error, setError] = useState('');
  const isOpen = useIsMounted();
  const isRunning = useRef(false);
  /** Whether the setup may continue after consent. Each click allows this only once. */
  const mayRetry = useRef(false);
  const wasPending = useRef(false);

  const { load, overtake } = useLoad(orgId, async (isLatest) => {
    if (!orgId) return null;
    setLoadError(undefined);
    try {
      const loaded = (await getApi()?.getPrivacySettings(orgId)) ?? null;
      if (isLatest()) setSettings(loaded);
      return loaded;
    } catch (failure) {
      if (isLatest()) setLoadError(failure);
      return null;
    }
  });

  const run = async (getSettings: () => Promise<PrivacySettings | null>, pressed: boolean) => {
    const api = getApi();
    if (!api || !orgId || isRunning.current) return;
    isRunning.current = true;
    mayRetry.current = false;
    setPhase('saving');
    try {
      let now = await getSettings();
      for (const key of ['enabled', 'auto_detect'] as const) {
        // After the dialog was closed, nothing else is switched on.
        if (!now || now[key] || !isOpen()) continue;
        const patch = { [key]: true };
        now = (await api.updatePrivacySettings(orgId, patch, now.legacy)) ?? applyPrivacyPatch(now, patch);
        // A request that is still running may return older settings, so its result is ignored.
        overtake();
        setSettings(now);
        void applySavedPrivacy(orgId, now);
      }
      setPhase('idle');
      if (now?.enabled && now.auto_detect) onDone();
    } catch (failure) {
      if (toApiError(failure).legalConsentRequired) {
        mayRetry.current = pressed;
        wasPending.current = false;
        setPhase('consent');
      } else {
        setPhase('error');
        setError(errorText(failure));
        void load();
      }
    } finally {
      isRunning.current = false;
    }
  };

  const consent = useLegalConsent();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only these two decide whether the setup continues
  useEffect(() => {
    if (phase !== 'consent' || !consent) return;
    if (consent.pending) wasPending.current = true;
    else if (wasPending.current && mayRetry.current) void run(load, false);
  }, [phase, consent]);

  return {
    settings,
    loadError,
    load,
    phase,
    error,
    switchOn: () => void run(async () => settings, true),
  };
}
