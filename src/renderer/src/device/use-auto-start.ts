/*
 * Connects the start-at-sign-in setting to the page's save bar. The stored value is loaded once
 * and feeds a form; edits stay there until the bar calls `save` or `discard`.
 */
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { useLoad } from '@/ui/use-load';

/** The setting that starts the app when the person signs in to their computer. */
export function useAutoStartSetting() {
  const bridge = getBridge();
  // Only an explicit false rules the setting out; a missing configuration doesn't.
  const isSupported = bridge !== undefined && getPlatformConfig()?.autoStart !== false;
  const [stored, setStored] = useState<{ enabled: boolean } | null>(null);
  const form = usePatchForm(stored);

  useLoad(null, async (isLatest) => {
    if (!bridge || !isSupported) return;
    // A failed query is treated as switched off.
    const answer = await bridge.getAutoStart().catch(() => ({ enabled: false }));
    if (isLatest()) setStored(answer);
  });
  useSaveBarSection({
    id: 'autostart',
    label: translate('settings.startup'),
    count: form.count,
    save: async () => {
      const { enabled } = form.patch;
      // Compares with undefined, because false is a real change that has to be saved.
      if (!bridge || enabled === undefined) return;
      const answer = await bridge.setAutoStart(enabled);
      form.stored({ enabled });
      setStored(answer);
    },
    discard: form.reset,
  });
  return { isSupported, value: form.value, set: form.set };
}
