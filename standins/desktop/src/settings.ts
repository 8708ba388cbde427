import { EventEmitter } from 'node:events';

/** The simulated machine. Tests change it through the control object. */
export const machine = {
  /** The platform that the application believes it is running on. */
  platform: process.env.BOLM_STANDIN_PLATFORM ?? process.platform,
  /** `window` needs a display. `headless` renders the same pages without one. */
  display: (process.env.BOLM_STANDIN_DISPLAY ?? (hasDisplay() ? 'window' : 'headless')) as
    | 'headless'
    | 'window',
  locale: process.env.BOLM_STANDIN_LOCALE ?? systemLocale(),
  colorScheme: (process.env.BOLM_STANDIN_COLOR_SCHEME === 'dark' ? 'dark' : 'light') as 'light' | 'dark',
  reducedMotion: process.env.BOLM_STANDIN_REDUCED_MOTION === '1',
  /** A WAV file that replaces the microphone and is repeated. Without one, headless mode uses a beep every second. */
  microphone: process.env.BOLM_STANDIN_MICROPHONE ?? '',
  /**
   * Redirects a domain for embedded pages, in the form `domain=address`: `https://a.domain/b` is then loaded from
   * `address/a/b`.
   */
  hosts: process.env.BOLM_STANDIN_HOSTS ?? '',
};

/** Emits `color-scheme` when the system or the application switches between light and dark. */
export const machineEvents = new EventEmitter();

function hasDisplay(): boolean {
  if (process.env.VITEST) return false;
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}

function systemLocale(): string {
  const name = (process.env.LC_ALL || process.env.LC_MESSAGES || process.env.LANG || '').split('.')[0] ?? '';
  return /^[a-z]{2}(_[A-Z]{2})?$/.test(name) ? name.replace('_', '-') : 'en-US';
}
