/*
 * Explains why controls of the privacy settings are locked. `PrivacySwitchField` joins the parts:
 * a lock disables the switch, gives it a tooltip and adds a note below. The note passes through
 * `shownLockReason` first and may be left out, while the tooltip gets the reason unfiltered.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Switch } from 'bolm-ui/switch';
import { Tooltip } from 'bolm-ui/tooltip';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { loadLegalConsent } from '@/store/session/legal-consent';
import { SettingsField } from '@/ui/settings-rows';
import type { PrivacyLockReason } from './locks';

/**
 * A reason added here also needs a text under `privacy.lock.`, because its name becomes part of
 * the text key.
 */
const LOCKS = [
  'needs_enabled',
  'needs_auto_detect',
  'pii_unavailable',
  'consent_required',
  'server_outdated',
  'read_only',
] as const;

/**
 * The cast is needed because `includes` on the tuple would accept only its own members, not any
 * string.
 */
export const isKnownLock = (reason: string): reason is (typeof LOCKS)[number] =>
  (LOCKS as readonly string[]).includes(reason);

/**
 * The service may send reasons that aren't listed: `read_only` uses its own text, but an unlisted
 * `quota` uses the one for `other`.
 */
export const privacyLockText = (reason: PrivacyLockReason): string =>
  translate(`privacy.lock.${isKnownLock(reason) ? reason : 'other'}`);

/**
 * Returns the reason why a section is locked, if the section should show it. People who can't edit see no reasons, and
 * the page mentions an outdated server only once.
 */
export const shownLockReason = (
  reason: PrivacyLockReason | null,
  canEdit: boolean,
): PrivacyLockReason | null => (canEdit && reason !== 'server_outdated' ? reason : null);

/**
 * Missing consent is the one reason with a button, and only people who can edit get it.
 */
export function PrivacyLockNote({ reason, canEdit }: { reason: PrivacyLockReason | null; canEdit: boolean }) {
  if (!reason) return null;
  return (
    <div className="privacy-lock">
      <Icon name="lock" size={14} />
      <span>{privacyLockText(reason)}</span>
      {reason === 'consent_required' && canEdit && (
        <Button size="sm" onClick={() => void loadLegalConsent(true)}>
          {translate('privacy.consentButton')}
        </Button>
      )}
    </div>
  );
}

/** Disabled controls receive no pointer events, so the tooltip is attached to an element around them. */
export const PrivacyLockTip = (props: { reason: PrivacyLockReason | null; children: ReactNode }) => (
  <Tooltip label={props.reason && privacyLockText(props.reason)}>
    <div className="privacy-tip">{props.children}</div>
  </Tooltip>
);

interface PrivacySwitchFieldProps {
  title: string;
  hint: string;
  on: boolean;
  /**
   * Null means unlocked, but without `canEdit` the switch stays disabled even then.
   */
  lock: PrivacyLockReason | null;
  canEdit: boolean;
  onChange: (on: boolean) => void;
}

export function PrivacySwitchField({ title, hint, on, lock, canEdit, onChange }: PrivacySwitchFieldProps) {
  return (
    <>
      <SettingsField title={title} sub={hint}>
        <PrivacyLockTip reason={lock}>
          <Switch label={title} on={on} disabled={!canEdit || lock !== null} onChange={onChange} />
        </PrivacyLockTip>
      </SettingsField>
      <PrivacyLockNote reason={shownLockReason(lock, canEdit)} canEdit={canEdit} />
    </>
  );
}
