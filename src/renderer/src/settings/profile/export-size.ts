const UNITS = ['B', 'KB', 'MB', 'GB'];

/** Formats a size in steps of 1024, with one decimal place to tell two exports apart. */
export function exportSize(bytes: number | null | undefined, locale: string): string {
  if (!bytes || bytes < 0) return '—';
  const unit = Math.min(Math.floor(Math.log2(bytes) / 10), UNITS.length - 1);
  const size = bytes / 1024 ** unit;
  return `${size.toLocaleString(locale, { maximumFractionDigits: unit ? 1 : 0 })} ${UNITS[unit]}`;
}
