import type { TalkSettingsView } from '@shared/bolm-bridge';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge, useStore } from '@/store/state';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { useLoad } from '@/ui/use-load';
import { useWindowFocus } from '@/ui/use-window-focus';
import { talkFormOf, talkPatch, talkTargets } from './talk-form';

/**
 * Returns the settings of the island and of push-to-talk, with the person's edits. `settings` is undefined while they
 * load, and null if that failed.
 */
export function useTalkSettings(isWindows: boolean) {
  const talk = getBridge()?.talk;
  const [settings, setSettings] = useState<TalkSettingsView | null>();
  const targets = talkTargets(useStore(({ agents }) => agents));
  const form = usePatchForm(settings ? talkFormOf(settings, targets, isWindows) : null);

  const { load, overtake } = useLoad(talk, async (isLatest) => {
    const answer = await talk?.get().catch(() => null);
    if (isLatest()) setSettings((now) => answer ?? now ?? null);
  });
  // Push-to-talk depends on the system's permission to watch keys, which the person may have changed.
  useWindowFocus(() => void load());

  useSaveBarSection({
    id: 'talk',
    label: translate('island.set.title'),
    count: form.count,
    save: async () => {
      if (!talk || !form.value) return;
      const sent = form.patch;
      const answer = await talk.set(talkPatch(sent, form.value));
      overtake();
      form.stored(sent);
      setSettings(answer);
    },
    discard: form.reset,
  });
  return { talk, settings, targets, form };
}

export type TalkSettings = ReturnType<typeof useTalkSettings>;
