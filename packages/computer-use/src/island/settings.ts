import { IS_MAC } from '../platform';
import { surroundings } from '../setup';
import type { PlaceChoice } from './place';

export interface IslandSettings {
  place: PlaceChoice;
  notes: { on: boolean; wait: boolean; done: boolean };
  keyShort: string;
  keyLabel: string;
  mode: 'hold' | 'toggle' | 'off';
  toggleLabel: string;
  target: { id: string; name: string } | null;
  /** `viaWatcher`: the key watcher hears it; otherwise it is taken as a global shortcut while agents work here. */
  stop: { label: string; accelerator: string; viaWatcher: boolean } | null;
}

/** Until push-to-talk tells what the person has chosen. */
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
        label: surroundings().isEnglish() ? 'Ctrl+Alt+.' : 'Strg+Alt+.',
        accelerator: 'Control+Alt+.',
        viaWatcher: false,
      },
});
