/*
 * Edits the notification settings as a draft that is stored only on saving. The preferences and
 * the sound are kept through separate functions, so `storedChoices` joins them into one object for
 * the form, and saving splits them again. Afterwards the stored values are read back and become
 * the new base. The platform decides which sounds, which hint and whether the badge switch are
 * shown.
 */
import { MenuChoice } from 'bolm-ui/menu';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { refreshBadge } from '@/store/inbox/badge';
import {
  getNotifyPrefs,
  getNotifySound,
  type NotifyPrefs,
  type NotifySound,
  parseQuietHours,
  saveNotifyPrefs,
  setNotifySound,
} from '@/store/inbox/notify-prefs';
import { getPlatformConfig } from '@/store/state';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SettingsSelect } from '@/ui/settings-controls';
import {
  SettingsCard,
  SettingsField,
  SettingsGroupHead,
  SettingsNote,
  SettingsPageHead,
} from '@/ui/settings-rows';
import { translateRich } from '@/ui/translate-rich';
import { NotificationSystemBlock } from './system-block';
import './texts';

/**
 * Start and end in full hours, in the form that `parseQuietHours` reads. `22-7` is shown as 22:00
 * to 07:00 and so runs past midnight. A stored value that isn't in this list is still displayed,
 * but no choice is marked.
 */
const QUIET_HOURS_CHOICES = ['22-7', '21-8', '23-6', '20-9'] as const;

const SOUND_LABELS = {
  soft: 'notify.soundSoft',
  system: 'notify.soundSystem',
  off: 'notify.soundOff',
} as const;

type Choices = NotifyPrefs & { sound: NotifySound };

/**
 * Reading leaves the storage as it is. A replaced sound is only written with the next save.
 */
function storedChoices(mac: boolean): Choices {
  const sound = getNotifySound();
  // Only macOS can play the soft sound.
  return { ...getNotifyPrefs(), sound: !mac && sound === 'soft' ? 'off' : sound };
}

/**
 * Pads to two digits, so 7 becomes `07:00`.
 */
const clock = (hour: number) => `${String(hour).padStart(2, '0')}:00`;

function quietHoursText(value: string): string {
  const { from, to } = parseQuietHours(value);
  return translate('notify.range', { from: clock(from), to: clock(to) });
}

/**
 * The range is mentioned only while quiet hours are on, and `weekend` then picks between two
 * sentences that both contain it.
 */
function quietHint({ quiet, weekend, quietHours }: NotifyPrefs): string {
  if (!quiet) return translate('notify.dndOff');
  return translate(weekend ? 'notify.dndSubWeekend' : 'notify.dndSub', { range: quietHoursText(quietHours) });
}

export function NotificationsPage() {
  const platform = getPlatformConfig()?.platform;
  // Both are false on other systems and also while there is no platform config.
  const [mac, win] = [platform === 'darwin', platform === 'win32'];
  const [saved, setSaved] = useState(() => storedChoices(mac));
  const form = usePatchForm(saved);
  const choices = form.value ?? saved;

  useSaveBarSection({
    id: 'notifications',
    label: translate('settings.notifications'),
    count: form.count,
    save: async () => {
      // The sound has its own setter, so it is taken out and the rest is stored as the
      // preferences.
      const { sound, ...prefs } = choices;
      setNotifySound(sound);
      saveNotifyPrefs(prefs);
      // Runs only if the badge switch was changed, and saving doesn't wait for it.
      if (form.changed.includes('badge')) void refreshBadge();
      form.reset();
      // Makes the stored values the base of the form. Without this the page would return to the
      // old values after the reset.
      setSaved(storedChoices(mac));
    },
    discard: form.reset,
  });

  // Keeps just the keys with a boolean value, so `flag` can't be called with `sound` or
  // `quietHours`.
  type Flag = { [K in keyof Choices]: Choices[K] extends boolean ? K : never }[keyof Choices];
  // `disabled` locks the switch but leaves its value alone: `weekend` keeps its setting while
  // quiet hours are off.
  const flag = (name: Flag, title: string, sub: string, disabled = false) => (
    <SettingsField title={title} sub={sub}>
      <Switch label={title} on={choices[name]} onChange={(on) => form.set(name, on)} disabled={disabled} />
    </SettingsField>
  );

  // The sound menu offers `soft` only on macOS, in line with `storedChoices`, so the current sound
  // is among the choices.
  return (
    <>
      <SettingsPageHead title={translate('settings.notifications')} sub={translate('notify.sub')} />
      <SettingsCard>
        {flag('questions', translate('notify.questions'), translate('notify.questionsSub'))}
        {flag('agents', translate('notify.agents'), translate('notify.agentsSub'))}
        {flag('humans', translate('notify.humans'), translate('notify.humansSub'))}
      </SettingsCard>
      <SettingsNote>{translate('notify.rules')}</SettingsNote>

      <SettingsGroupHead>{translate('notify.how')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField
          title={translate('notify.sound')}
          sub={(mac || win) && translateRich(win ? 'notify.soundHintWin' : 'notify.soundHint')}
        >
          <SettingsSelect label={translate('notify.sound')} value={translate(SOUND_LABELS[choices.sound])}>
            {(mac ? (['soft', 'system', 'off'] as const) : (['system', 'off'] as const)).map((sound) => (
              <MenuChoice
                key={sound}
                on={sound === choices.sound}
                title={translate(SOUND_LABELS[sound])}
                sub={translate(`notify.soundPick.${sound}`)}
                onSelect={() => form.set('sound', sound)}
              />
            ))}
          </SettingsSelect>
        </SettingsField>
        {flag('foreground', translate('notify.foreground'), translate('notify.foregroundSub'))}
        {mac && flag('badge', translate('notify.badge'), translate('notify.badgeSub'))}
      </SettingsCard>

      <SettingsGroupHead>{translate('notify.quietTitle')}</SettingsGroupHead>
      <SettingsCard>
        {flag('quiet', translate('notify.dnd'), quietHint(choices))}
        <SettingsField title={translate('notify.times')}>
          <SettingsSelect
            label={translate('notify.times')}
            value={quietHoursText(choices.quietHours)}
            disabled={!choices.quiet}
          >
            {QUIET_HOURS_CHOICES.map((hours) => (
              <MenuChoice
                key={hours}
                on={hours === choices.quietHours}
                title={quietHoursText(hours)}
                onSelect={() => form.set('quietHours', hours)}
              />
            ))}
          </SettingsSelect>
        </SettingsField>
        {flag('weekend', translate('notify.weekend'), translate('notify.weekendSub'), !choices.quiet)}
      </SettingsCard>

      <NotificationSystemBlock mac={mac} win={win} />
    </>
  );
}
