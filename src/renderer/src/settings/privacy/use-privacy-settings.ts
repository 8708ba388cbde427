import { useEffect, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { PrivacyPatch, PrivacySettings } from '@/lib/api/privacy-settings';
import { translate } from '@/lib/texts/translate';
import { applySavedPrivacy } from '@/privacy/org-flags';
import { useLegalConsent } from '@/store/session/legal-consent';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useLoad } from '@/ui/use-load';
import {
  applyPrivacyPatch,
  mergePrivacyEdits,
  type PrivacyEdit,
  privacyEditsAfterSave,
  privacySettingsDiff,
  withoutPrivacyEdits,
} from './changes';
import { isKnownLock, privacyLockText } from './lock-notes';
import { privacyConsentRequired } from './locks';

function saveErrorText(failure: unknown): string {
  const error = toApiError(failure);
  if (error.legalConsentRequired) return translate('privacy.errConsent');
  const { code = '' } = error;
  const reason = () => {
    if (code === 'unknown_mcp_server') return translate('privacy.mcpGone');
    return isKnownLock(code) ? privacyLockText(code) : errorText(failure);
  };
  return translate('privacy.saveFailed', { error: reason() });
}

/** Provides an organisation's saved settings and the person's unsaved changes to them. */
export function usePrivacySettings(orgId: string) {
  const [saved, setSaved] = useState<PrivacySettings | null>(null);
  const [error, setError] = useState<unknown>();
  const [edits, setEdits] = useState<PrivacyPatch>({});

  const show = (settings: PrivacySettings) => {
    setSaved(settings);
    void applySavedPrivacy(orgId, settings);
  };
  const { load, overtake } = useLoad(orgId, async (isLatest) => {
    setError(undefined);
    try {
      const settings = await getApi()?.getPrivacySettings(orgId);
      if (settings && isLatest()) show(settings);
    } catch (failure) {
      if (isLatest()) setError(failure);
    }
  });

  /** Applies newer settings. A request that is still running may return older ones, so its result is ignored. */
  const replace = (settings: PrivacySettings) => {
    overtake();
    setError(undefined);
    show(settings);
  };

  const consent = useLegalConsent();
  const seenConsent = useRef(consent);
  useEffect(() => {
    if (seenConsent.current === consent) return;
    seenConsent.current = consent;
    if (saved && privacyConsentRequired(saved)) void load();
  }, [consent, saved, load]);

  const pending = saved ? privacySettingsDiff(saved, edits) : {};
  const save = async () => {
    const api = getApi();
    if (!saved || !api) return;
    try {
      const answer = await api.updatePrivacySettings(orgId, pending, saved.legacy);
      replace(answer ?? applyPrivacyPatch(saved, pending));
      setEdits((now) => privacyEditsAfterSave(now, pending));
    } catch (failure) {
      const { code, refused } = toApiError(failure);
      // Without a response, the change may have been saved anyway. The page must not show a protection that is off.
      if (code === 'unknown_mcp_server' || !refused) void load();
      throw new Error(saveErrorText(failure));
    }
  };

  return {
    saved,
    /** The settings including unsaved edits. */
    shown: saved && applyPrivacyPatch(saved, pending),
    pending,
    error,
    load,
    replace,
    edit: (edit: PrivacyEdit) => {
      if (saved) setEdits((now) => mergePrivacyEdits(saved, now, edit));
    },
    save,
    discard: () => setEdits({}),
    /** Drops the edits of all settings in `decided`, which the setup wizard has saved. */
    dropEdits: (decided: PrivacyPatch) => setEdits((now) => withoutPrivacyEdits(now, decided)),
  };
}
