import { EventEmitter } from 'node:events';

/** What the machine around the application is like; tests change it through the control object. */
export const machine = {
  /** The system that the application takes this machine for. */
  platform: process.env.BOLM_STANDIN_PLATFORM ?? process.platform,
  /** `window` needs a display; `headless` draws the same pages without one. */
  display: (process.env.BOLM_STANDIN_DISPLAY ?? (hasDisplay() ? 'window' : 'headless')) as
    | 'headless'
    | 'window',
  locale: process.env.BOLM_STANDIN_LOCALE ?? systemLocale(),
  colorScheme: (process.env.BOLM_STANDIN_COLOR_SCHEME === 'dark' ? 'dark' : 'light') as 'light' | 'dark',
  reducedMotion: process.env.BOLM_STANDIN_REDUCED_MOTION === '1',
  /** A WAV file that the microphone hears, over and over; without one it hears a beep every second. */
  microphone: process.env.BOLM_STANDIN_MICROPHONE ?? '',
  /**
   * A domain that embedded pages find elsewhere, as `domain=address`: `https://a.domain/b` is then read from
   * `address/a/b`.
   */
  hosts: process.env.BOLM_STANDIN_HOSTS ?? '',
};

/** `color-scheme` when the colours of the system or the application change. */
export const machineEvents = new EventEmitter();

function hasDisplay(): boolean {
  if (process.env.VITEST) return false;
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}

function systemLocale(): string {
  const name = (process.env.LC_ALL || process.env.LC_MESSAGES || process.env.LANG || '').split('.')[0] ?? '';
  return /^[a-z]{2}(_[A-Z]{2})?$/.test(name) ? name.replace('_', '-') : 'en-US';
}
