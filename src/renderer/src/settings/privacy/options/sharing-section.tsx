/*
 * Renders the switch for sharing feedback, with a note on who last changed it. Switching on takes
 * two steps: the switch opens a dialog, and only confirming it creates the edit, together with the
 * version of the agreement. Switching off creates the edit at once. The gate decides whether
 * sharing can be switched on and which agreement applies.
 */
import { Icon } from 'bolm-ui/icon';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatShortYearDate } from '@/ui/dates';
import { SettingsCard, SettingsField, SettingsNote } from '@/ui/settings-rows';
import { PrivacySectionHead } from '../section-head';
import type { PrivacySectionProps } from './section-props';

/** Lets admins decide whether members may share examples of wrong detection with the service. */
export function PrivacySharingSection({ settings, canEdit, onEdit }: PrivacySectionProps) {
  // Only the dialog depends on this. The switch keeps showing the setting, so it stays off while
  // the question is open and after cancelling.
  const [asking, setAsking] = useState(false);
  const { feedback_share: on, feedback_share_gate: gate, feedback_share_changed: changed } = settings;
  // Sharing can always be switched off.
  const isClosed = !gate.available && !on;
  // Without a release date, the lock text says that sharing isn't released instead of naming a
  // day.
  const from = formatShortYearDate(gate.available_from);
  // Without a date, the whole note on the last change is left out; without a name, it shows the
  // date alone.
  const date = formatShortYearDate(changed?.at);
  const name = changed?.by_name;
  // Confirming closes the dialog in either case.
  const confirm = () => {
    setAsking(false);
    // Agreement is given to a particular version, so both keys go into one edit. If the gate has
    // no version, there is nothing to agree to and no edit is made.
    if (gate.dpa_version !== null) onEdit({ feedback_share: true, feedback_share_ack: gate.dpa_version });
  };
  return (
    <>
      <PrivacySectionHead title={translate('privacy.share')} intro={translate('privacy.shareIntro')} />
      <SettingsCard>
        <SettingsField
          title={translate('privacy.shareSwitch')}
          sub={translate(on ? 'privacy.shareHintOn' : 'privacy.shareHintOff')}
        >
          <Switch
            label={translate('privacy.shareSwitch')}
            on={on}
            disabled={!canEdit || isClosed}
            onChange={(next) => (next ? setAsking(true) : onEdit({ feedback_share: false }))}
          />
        </SettingsField>
        {isClosed && (
          <div className="privacy-lock">
            <Icon name="lock" size={14} />
            <span>
              {from ? translate('privacy.shareFrom', { date: from }) : translate('privacy.shareNotReleased')}
            </span>
          </div>
        )}
      </SettingsCard>
      {date && (
        <SettingsNote>
          {name
            ? translate('privacy.shareChangedBy', { name, date })
            : translate('privacy.shareChanged', { date })}
        </SettingsNote>
      )}
      {asking && (
        <ConfirmDialog
          tone="primary"
          mark="info"
          title={translate('privacy.shareConfirmTitle')}
          confirm={translate('privacy.shareConfirm')}
          alt={gate.url ? translate('privacy.shareDpaLink') : undefined}
          onAlt={() => gate.url && openUrlExternally(gate.url)}
          onClose={() => setAsking(false)}
          onConfirm={confirm}
        >
          {translate('privacy.shareConfirmText')}
        </ConfirmDialog>
      )}
    </>
  );
}
