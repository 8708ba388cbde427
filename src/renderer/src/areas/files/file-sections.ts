import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { dayKey, formatMonth } from '@/ui/dates';
import { fileKey } from './file-facts';

/** What is loaded, and of the next page what is new: files may move between pages while someone reads. */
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

/** Sections in the order in which their first file comes. */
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
