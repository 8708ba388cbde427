/*
 * Combines the application's chosen theme with the simulated system's color scheme. The choice
 * wins unless it is `system`, and listeners hear of a switch through both the machine's events and
 * the theme's own `updated` event.
 */
import { EventEmitter } from 'node:events';
import type { Electron } from './face';
import { machine, machineEvents } from './settings';

class NativeTheme extends EventEmitter {
  #source: Electron.NativeTheme['themeSource'] = 'system';
  readonly shouldUseHighContrastColors = false;
  readonly shouldUseInvertedColorScheme = false;
  readonly inForcedColorsMode = false;
  readonly prefersReducedTransparency = false;

  get themeSource() {
    return this.#source;
  }
  set themeSource(source) {
    // Compares the effective scheme, not the setting: going from `system` to `dark` on a dark
    // machine emits nothing.
    const before = theme.current();
    this.#source = source;
    if (theme.current() !== before) theme.changed();
  }
  get shouldUseDarkColors(): boolean {
    return theme.current() === 'dark';
  }
  get shouldUseDarkColorsForSystemIntegratedUI(): boolean {
    return machine.colorScheme === 'dark';
  }
}

export const theme = {
  current(): 'light' | 'dark' {
    return nativeTheme.themeSource === 'system' ? machine.colorScheme : nativeTheme.themeSource;
  },
  changed(): void {
    machineEvents.emit('color-scheme');
    nativeTheme.emit('updated');
  },
};

export const nativeTheme = new NativeTheme();
