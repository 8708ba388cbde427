import { IS_MAC } from '../platform';
import { dependencies } from '../setup';
import type { PlaceChoice } from './place';

export interface IslandSettings {
  place: PlaceChoice;
  notes: { on: boolean; wait: boolean; done: boolean };
  keyShort: string;
  keyLabel: string;
  mode: 'hold' | 'toggle' | 'off';
  toggleLabel: string;
  target: { id: string; name: string } | null;
  /** The stop shortcut. It is registered while agents work here, unless the key watcher reports it (`viaWatcher`). */
  stop: { label: string; accelerator: string; viaWatcher: boolean } | null;
}

/** Returns the settings that apply until push-to-talk has sent the person's own. */
export const firstSettings = (): IslandSettings => ({
  place: IS_MAC ? 'notch' : 'corner',
  notes: { on: true, wait: true, done: true },
  keyShort: '',
  keyLabel: '',
  mode: 'off',
  toggleLabel: '',
  target: null,
  stop: IS_MAC
    ? { label: '⌥⌘.', accelerator: 'Alt+Command+.', viaWatcher: false }
    : {
        label: dependencies().isEnglish() ? 'Ctrl+Alt+.' : 'Strg+Alt+.',
        accelerator: 'Control+Alt+.',
        viaWatcher: false,
      },
});
