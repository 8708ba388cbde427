import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import type { DeviceApi } from './use-device-settings';

type ControlSettings = Pick<DeviceSettingsView, 'enabled' | 'name' | 'level' | 'workWhenLocked' | 'screenUi'>;

/**
 * Stores one change after another and reports each as soon as it is stored: a failure leaves only itself and what
 * follows to be saved.
 */
async function saveDeviceSettings(
  device: DeviceApi,
  patch: Partial<ControlSettings>,
  stored: (sent: Partial<ControlSettings>, news: Partial<DeviceSettingsView>) => void,
): Promise<void> {
  const { enabled, name, level, workWhenLocked, screenUi } = patch;
  if (enabled !== undefined) stored({ enabled }, await device.setEnabled(enabled));
  if (name !== undefined) stored({ name }, await device.setName(name.trim()));
  if (level !== undefined) stored({ level }, { level: await device.setLevel(level) });
  if (workWhenLocked !== undefined)
    stored({ workWhenLocked }, { workWhenLocked: await device.setWorkWhenLocked(workWhenLocked) });
  if (screenUi !== undefined) stored({ screenUi }, { screenUi: await device.setScreenUi(screenUi) });
}

/** What agents may do here, as the person is about to save it. */
export function useControlForm(
  device: DeviceApi | undefined,
  view: DeviceSettingsView | null,
  merge: (news: Partial<DeviceSettingsView>) => void,
) {
  const form = usePatchForm<ControlSettings>(
    view && {
      enabled: view.enabled,
      name: view.name,
      level: view.level,
      workWhenLocked: view.workWhenLocked,
      screenUi: view.screenUi,
    },
  );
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
