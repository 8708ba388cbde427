/** Recognises that the dictation built into macOS is switched off. */

/** How long dictation counts as switched off after it has reported that. */
export const DICTATION_OFF_TTL_MS = 6 * 60 * 60 * 1000;

/** The page of the system settings where the person can switch dictation on. */
export const DICTATION_SETTINGS_URL = 'x-apple.systempreferences:com.apple.Keyboard-Settings.extension';

export const isDictationOff = (message: string): boolean =>
  /dictation/i.test(message) && /disabled|turned off|not enabled/i.test(message);

/** Whether dictation still counts as switched off if it reported that at `at`. */
export const dictationOffActive = (at: unknown, now: number): boolean =>
  typeof at === 'number' && at > 0 && now - at < DICTATION_OFF_TTL_MS;
