/*
 * Draws the island's settings from two sources: `settings` lists the keys that can be chosen, and
 * `form` holds the current choices with unsaved edits. Each control writes one field through
 * `set`, and storing them is left to the form's owner. The exception is the row that allows
 * watching the keys, which calls the talk bridge directly. The section appears only when the
 * bridge, the settings and the form's values are all there.
 */
import { Button } from 'bolm-ui/button';
import { MenuChoice } from 'bolm-ui/menu';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getPlatformConfig } from '@/store/state';
import { SegmentedControl } from '@/ui/segmented-control';
import { SettingsSelect } from '@/ui/settings-controls';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { SwitchField } from '../switch-field';
import { IslandPlaceOption } from './island-place-option';
import { AUTO_TARGET, ISLAND_PLACES_MAC, ISLAND_PLACES_WINDOWS, STOP_KEY_OFF } from './talk-form';
import type { TalkSettings } from './use-talk-settings';
import './texts';
import './island.css';

interface PickProps {
  label: string;
  value: string;
  /**
   * An id has to be unique in its list, since it is both the React key and the value that `onPick`
   * reports.
   */
  options: readonly { id: string; label: string }[];
  onPick: (id: string) => void;
}

/**
 * If no option has the current id, the raw value itself is shown, so a stored choice that is no
 * longer offered stays visible instead of leaving the field blank.
 */
const Pick = ({ label, value, options, onPick }: PickProps) => (
  <SettingsSelect label={label} value={options.find(({ id }) => id === value)?.label ?? value}>
    {options.map((option) => (
      <MenuChoice
        key={option.id}
        on={option.id === value}
        title={option.label}
        onSelect={() => onPick(option.id)}
      />
    ))}
  </SettingsSelect>
);

/**
 * Shown only on a Mac, and only while the mode isn't `hold`. The row doesn't disappear by itself
 * after a grant: that takes new settings with another mode.
 */
function KeyWatchRow({ onAllow }: { onAllow: () => Promise<void> }) {
  const [busy, setBusy] = useState(false);
  const allow = () => {
    setBusy(true);
    // The error is swallowed before `finally`, so the button is released after a failure too and
    // no unhandled rejection remains. The person can then simply try again.
    void onAllow()
      .catch(() => {})
      .finally(() => setBusy(false));
  };
  return (
    <SettingsField title={translate('island.set.monitor')} sub={translate('talk.modeToggle')}>
      <Button size="sm" loading={busy} onClick={allow}>
        {translate('island.set.allow')}
      </Button>
    </SettingsField>
  );
}

/** Settings for the island's place and notifications, for the key that stops agents, and for push-to-talk. */
export function IslandSettingsSection({ talk, settings, targets, form }: TalkSettings) {
  // The system decides which places are offered, which words the texts use and whether
  // `KeyWatchRow` can appear.
  const platform = getPlatformConfig()?.platform;
  const isWindows = platform === 'win32';
  const { value, set } = form;
  // The page shows its skeleton while `settings` is undefined. If they are missing after that,
  // this section stays empty and shows no error of its own.
  if (!talk || !settings || !value) return null;

  // Filled into the translated texts as it is, so it isn't translated itself.
  const device = isWindows ? 'PC' : 'Mac';
  // Two lists get an entry that doesn't come from the device or the agents: `STOP_KEY_OFF` at the
  // end of the stop keys and `AUTO_TARGET` at the start of the targets. Turning notifications off
  // disables the two switches below but keeps their values, so the earlier choice is back when
  // they are turned on again.
  return (
    <>
      <SettingsGroupHead sub={translate('island.set.intro', { device })}>
        {translate('island.set.title')}
      </SettingsGroupHead>
      <fieldset className="island-places" aria-label={translate('island.set.place')}>
        {(isWindows ? ISLAND_PLACES_WINDOWS : ISLAND_PLACES_MAC).map((place) => (
          <IslandPlaceOption
            key={place}
            place={place}
            isWindows={isWindows}
            isChosen={place === value.place}
            onPick={() => set('place', place)}
          />
        ))}
      </fieldset>
      <SettingsCard>
        <SettingsField
          title={translate('island.set.stopKey')}
          sub={translate('island.set.stopKeySub', { device })}
        >
          <Pick
            label={translate('island.set.stopKey')}
            value={value.stopKey}
            options={[...settings.stopKeys, { id: STOP_KEY_OFF, label: translate('island.set.stopKeyOff') }]}
            onPick={(id) => set('stopKey', id)}
          />
        </SettingsField>
      </SettingsCard>

      <SettingsGroupHead>{translate('island.set.talk')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField
          title={translate('island.set.key')}
          sub={settings.keys.find(({ id }) => id === value.key)?.note}
        >
          <Pick
            label={translate('talk.key')}
            value={value.key}
            options={settings.keys}
            onPick={(id) => set('key', id)}
          />
        </SettingsField>
        <SettingsField title={translate('talk.target')} sub={translate('island.set.targetSub')}>
          <Pick
            label={translate('talk.target')}
            value={value.target}
            options={[
              { id: AUTO_TARGET, label: translate('talk.targetAuto') },
              ...targets.map(({ id, name }) => ({ id, label: name })),
            ]}
            onPick={(id) => set('target', id)}
          />
        </SettingsField>
        <SettingsField title={translate('talk.answer')}>
          <SegmentedControl
            label={translate('talk.answer')}
            options={[
              { value: 'speak', label: translate('talk.answerSpeak') },
              { value: 'show', label: translate('talk.answerShow') },
            ]}
            value={value.answer}
            onChange={(answer) => set('answer', answer)}
          />
        </SettingsField>
        {platform === 'darwin' && settings.mode !== 'hold' && <KeyWatchRow onAllow={talk.grantKeys} />}
      </SettingsCard>

      <SettingsGroupHead>{translate('island.set.notes')}</SettingsGroupHead>
      <SettingsCard className="dev-dims">
        <SwitchField
          title={translate('island.set.notesOn')}
          sub={translate('island.set.notesOnSub', { os: isWindows ? 'Windows' : 'macOS' })}
          on={value.notesOn}
          onChange={(on) => set('notesOn', on)}
        />
        <SwitchField
          title={translate('island.set.wait')}
          sub={translate('island.set.waitSub')}
          on={value.notesWait}
          disabled={!value.notesOn}
          onChange={(on) => set('notesWait', on)}
        />
        <SwitchField
          title={translate('island.set.done')}
          sub={translate('island.set.doneSub')}
          on={value.notesDone}
          disabled={!value.notesOn}
          onChange={(on) => set('notesDone', on)}
        />
      </SettingsCard>
    </>
  );
}
