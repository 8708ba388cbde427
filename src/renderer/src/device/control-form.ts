import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import type { DeviceApi } from './use-device-settings';

type ControlSettings = Pick<DeviceSettingsView, 'enabled' | 'name' | 'level' | 'workWhenLocked' | 'screenUi'>;

/** The functions that store each setting, in this order. They resolve to the values that the device then has. */
const STEPS: {
  [Key in keyof ControlSettings]: (
    device: DeviceApi,
    value: ControlSettings[Key],
  ) => Promise<Partial<DeviceSettingsView>>;
} = {
  enabled: (device, on) => device.setEnabled(on),
  name: (device, name) => device.setName(name.trim()),
  level: async (device, level) => ({ level: await device.setLevel(level) }),
  workWhenLocked: async (device, on) => ({ workWhenLocked: await device.setWorkWhenLocked(on) }),
  screenUi: async (device, on) => ({ screenUi: await device.setScreenUi(on) }),
};

/** Stores the changes one by one and reports each immediately. After a failure, only the rest is still unsaved. */
async function saveDeviceSettings(
  device: DeviceApi,
  patch: Partial<ControlSettings>,
  stored: (sent: Partial<ControlSettings>, news: Partial<DeviceSettingsView>) => void,
): Promise<void> {
  const store = async <Key extends keyof ControlSettings>(key: Key) => {
    const value = patch[key];
    if (value !== undefined) stored({ [key]: value }, await STEPS[key](device, value));
  };
  for (const key of Object.keys(STEPS)) await store(key as keyof ControlSettings);
}

/** Returns the form for what agents may do on this computer, with the person's unsaved changes. */
export function useControlForm(
  device: DeviceApi | undefined,
  view: DeviceSettingsView | null,
  merge: (news: Partial<DeviceSettingsView>) => void,
) {
  const form = usePatchForm<ControlSettings>(view);
  // The person may edit the form during a save, so each stored setting has to update the form's latest state.
  const latest = useRef(form);
  latest.current = form;
  const isNamed = form.value?.name.trim() !== '';

  useSaveBarSection({
    id: 'mac',
    label: translate('dev1.title'),
    count: form.count,
    valid: isNamed,
    save: async () => {
      if (!device) return;
      await saveDeviceSettings(device, form.patch, (sent, news) => {
        latest.current.stored(sent);
        merge(news);
      });
    },
    discard: form.reset,
  });
  return { value: form.value, set: form.set, isNamed };
}

export type ControlForm = ReturnType<typeof useControlForm>;
