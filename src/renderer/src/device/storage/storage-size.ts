import { uiLocale } from '@/ui/dates';

const KB = 1024;
const MB = KB * 1024;
const GB = MB * 1024;

/** Formats the size of stored data. It is rounded, because nobody needs the exact figure. */
export function formatStorageSize(bytes: number | null | undefined): string {
  if (bytes == null) return '…';
  const text = (value: number, maximumFractionDigits: number) =>
    value.toLocaleString(uiLocale(), { maximumFractionDigits });
  if (bytes < MB) return `${text(Math.max(0, Math.round(bytes / KB)), 0)} KB`;
  if (bytes < GB) return `${text(bytes / MB, bytes < 100 * MB ? 1 : 0)} MB`;
  return `${text(bytes / GB, 1)} GB`;
}
