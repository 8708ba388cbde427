import type { OverlayLang } from '../i18n-overlay';

const clock = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

/** Formats an elapsed time. It includes seconds only for the first ten minutes. */
export function islandElapsed(ms: number, lang: OverlayLang): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  if (seconds < 600) return clock(seconds);
  const minutes = Math.floor(seconds / 60);
  if (minutes < 120) return `${minutes} ${lang === 'en' ? 'min' : 'Min.'}`;
  return `${Math.floor(minutes / 60)} ${lang === 'en' ? 'h' : 'Std.'}`;
}

export const islandCountdown = (ms: number): string => clock(Math.max(0, Math.ceil(ms / 1000)));
