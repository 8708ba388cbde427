import type { AuditEntry } from '@shared/bolm-bridge';

const TYPING_TOOLS = ['os_type', 'os_keyboard_type'];
const MAX_TEXT = 300;
const MAX_NAME = 100;
/** Maximum length of all arguments of an entry together, in characters. */
const MAX_ARGS = 3000;
/** Maximum length of a field other than the arguments, such as an error that quotes the request. */
const MAX_FIELD = 1000;

const lengthOf = (value: unknown): number => (typeof value === 'string' ? value.length : 0);

const shortened = (text: string, most: number): string =>
  text.length > most ? `${text.slice(0, most)}… (${text.length} Zeichen)` : text;

/** Replaces typed text with its length, shortens other long texts, and only counts the arguments beyond the limit. */
export function auditArgs(tool: string, args: Record<string, unknown> = {}): Record<string, unknown> {
  const all = Object.entries(args);
  const kept: [string, unknown][] = [];
  let size = 0;
  for (const [name, value] of all) {
    const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '');
    size += Math.min(name.length, MAX_NAME) + Math.min(text.length, MAX_TEXT);
    if (size > MAX_ARGS) {
      kept.push(['…', `${all.length - kept.length} weitere`]);
      break;
    }
    if (name === 'text' && TYPING_TOOLS.includes(tool)) kept.push(['text_length', lengthOf(value)]);
    else kept.push([shortened(name, MAX_NAME), text.length > MAX_TEXT ? shortened(text, MAX_TEXT) : value]);
  }
  return Object.fromEntries(kept);
}

/** Shortens long texts, which would fill the log. */
export const withShortTexts = <T extends object>(fields: T): T =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'string' ? shortened(value, name === 'tool' ? MAX_NAME : MAX_FIELD) : value,
    ]),
  ) as T;

/**
 * Removes typed text, which older versions stored, from an entry of the file. Fields that the page couldn't show become
 * JSON. Returns null for an invalid entry.
 */
export function scrubStored(stored: AuditEntry | null): AuditEntry | null {
  const args = stored?.args;
  if (!stored || typeof stored.tool !== 'string' || typeof args !== 'object' || !args) return null;
  const fields = Object.entries(stored).map(([name, value]) => [
    name,
    typeof value === 'object' && value && value !== args ? JSON.stringify(value) : value,
  ]);
  const entry: AuditEntry = Object.fromEntries(fields);
  if (!TYPING_TOOLS.includes(entry.tool) || !('text' in args)) return entry;
  const { text, ...rest } = args;
  return { ...entry, args: { ...rest, text_length: lengthOf(text) } };
}
