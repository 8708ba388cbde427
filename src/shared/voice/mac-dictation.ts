/** macOS has a dictation of its own, and may say that it is switched off. */

/** How long such a failure is believed. */
export const DICTATION_OFF_TTL_MS = 6 * 60 * 60 * 1000;

/** Where macOS switches it on. */
export const DICTATION_SETTINGS_URL = 'x-apple.systempreferences:com.apple.Keyboard-Settings.extension';

export const isDictationOff = (message: string): boolean =>
  /dictation/i.test(message) && /disabled|turned off|not enabled/i.test(message);

/** Whether such a failure at `at` still says something. */
export const dictationOffActive = (at: unknown, now: number): boolean =>
  typeof at === 'number' && at > 0 && now - at < DICTATION_OFF_TTL_MS;
