import type { KitLanguage } from './language';

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/** Formats a file size in steps of 1024, as file managers do: 20 MB, 1.4 MB. */
export function formatBytes(bytes: number, language: KitLanguage): string {
  if (!Number.isFinite(bytes) || bytes < 0) return '';
  let value = bytes;
  let unit = 0;
  while (value >= 1023.5 && unit < UNITS.length - 1) {
    value /= 1024;
    unit += 1;
  }
  const digits = unit > 0 && value < 10 ? 1 : 0;
  const locale = language === 'de' ? 'de-DE' : 'en-GB';
  return `${value.toLocaleString(locale, { maximumFractionDigits: digits })} ${UNITS[unit]}`;
}

/** Formats a duration in at most two units: 8 s, 3 min 20 s, 2 h 5 min. */
export function formatDuration(ms: number, language: KitLanguage): string {
  const seconds = Math.max(0, Math.round(ms / 1000));
  const hour = language === 'de' ? 'Std' : 'h';
  const [h, m, s] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  if (h) return m ? `${h} ${hour} ${m} min` : `${h} ${hour}`;
  if (m) return s ? `${m} min ${s} s` : `${m} min`;
  return `${s} s`;
}
