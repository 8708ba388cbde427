import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { dayKey, formatMonth } from '@/ui/dates';
import { fileKey } from './file-facts';

/** Adds a page to the loaded files, without duplicates: files can move between pages while the person reads. */
export function mergeFiles(loaded: FileItem[], page: FileItem[]): FileItem[] {
  const known = new Set(loaded.map(fileKey));
  return [...loaded, ...page.filter((file) => !known.has(fileKey(file)))];
}

interface FileSection {
  key: string;
  label: string;
  items: FileItem[];
}

function sectionOf(time: string, now: Date): Omit<FileSection, 'items'> {
  const date = new Date(time);
  if (dayKey(time) === dayKey(now)) return { key: 'today', label: translate('arf.sec.today') };
  const weekStart = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 6);
  if (date >= weekStart) return { key: 'week', label: translate('arf.sec.week') };
  return { key: `${date.getFullYear()}-${date.getMonth()}`, label: formatMonth(time) };
}

/** Groups files into sections, in the order of each section's first file. */
export function groupFilesByDate(files: FileItem[], now = new Date()): FileSection[] {
  const sections = new Map<string, FileSection>();
  for (const file of files) {
    const { key, label } = sectionOf(file.created_at, now);
    const section = sections.get(key) ?? { key, label, items: [] };
    section.items.push(file);
    sections.set(key, section);
  }
  return [...sections.values()];
}
