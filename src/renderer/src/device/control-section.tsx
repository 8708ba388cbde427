/*
 * Draws the switches and the level picker for agent control as a controlled form. What the device
 * reports comes in through `view`, the choices that may still be unsaved come in through `value`,
 * and each change leaves through `set`. Nothing here calls the device, so a change takes effect
 * there only after the form is saved.
 */
import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { Notice } from 'bolm-ui/notice';
import { translate } from '@/lib/texts/translate';
import { SegmentedControl } from '@/ui/segmented-control';
import { SettingsCard, SettingsField, SettingsGroupHead, SettingsNote } from '@/ui/settings-rows';
import type { ControlForm } from './control-form';
import { DeviceStatePill } from './device-state-pill';
import { SwitchField } from './switch-field';

/**
 * The segments appear in this order. Each level needs its own `mac.level` and `mac.levelHint`
 * text.
 */
const LEVELS = ['supervised', 'semi-auto', 'autonomous'] as const;

export const ENABLED_SWITCH_ID = 'device-enabled';

interface ControlSectionProps {
  /**
   * The error notice and the HTTP note follow this reported state, so flipping the switch without
   * saving neither shows nor hides them.
   */
  view: DeviceSettingsView;
  /**
   * Non-null, so the caller has to wait for the form's values. The two lower switches follow
   * `value.enabled` and unlock before anything is saved.
   */
  value: NonNullable<ControlForm['value']>;
  set: ControlForm['set'];
}

/** Settings for whether agents may control this computer, and how often they ask first. */
export function ControlSection({ view, value, set }: ControlSectionProps) {
  // `lastError` may still be set after the device has recovered, so the notice also requires a
  // status other than `online`.
  const { status, transport, lastError } = view;
  return (
    <>
      <SettingsGroupHead sub={<DeviceStatePill status={status} />}>
        {translate('dev1.control')}
      </SettingsGroupHead>
      {lastError && view.enabled && status !== 'online' && <Notice tone="error">{lastError}</Notice>}
      <SettingsCard className="dev-dims">
        <SwitchField
          id={ENABLED_SWITCH_ID}
          title={translate('dev1.enabled')}
          sub={translate('dev1.enabledSub')}
          on={value.enabled}
          onChange={(on) => set('enabled', on)}
        />
        <SwitchField
          title={translate('dev1.locked')}
          sub={translate('dev1.lockedSub')}
          on={value.workWhenLocked}
          disabled={!value.enabled}
          onChange={(on) => set('workWhenLocked', on)}
        />
        <SwitchField
          title={translate('dev1.screenUi')}
          sub={translate('dev1.screenUiSub')}
          on={value.screenUi}
          disabled={!value.enabled}
          onChange={(on) => set('screenUi', on)}
        />
        <SettingsField title={translate('dev1.level')} sub={translate(`mac.levelHint.${value.level}`)}>
          <SegmentedControl
            label={translate('dev1.level')}
            options={LEVELS.map((level) => ({ value: level, label: translate(`mac.level.${level}`) }))}
            value={value.level}
            onChange={(level) => set('level', level)}
          />
        </SettingsField>
      </SettingsCard>
      {view.enabled && status === 'online' && transport === 'http' && (
        <SettingsNote>{translate('mac.viaHttp')}</SettingsNote>
      )}
    </>
  );
}
