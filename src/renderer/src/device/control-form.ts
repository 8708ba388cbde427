import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import type { DeviceApi } from './use-device-settings';

type ControlSettings = Pick<DeviceSettingsView, 'enabled' | 'name' | 'level' | 'workWhenLocked' | 'screenUi'>;

/** How each is stored, one after another, and what is known of the device then. */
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

/** Reports each change as soon as it is stored: a failure leaves only itself and what follows to be saved. */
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

/** What agents may do here, as the person is about to save it. */
export function useControlForm(
  device: DeviceApi | undefined,
  view: DeviceSettingsView | null,
  merge: (news: Partial<DeviceSettingsView>) => void,
) {
  const form = usePatchForm<ControlSettings>(view);
  // While one step is stored, the person may edit on, and the next one counts from there.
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
