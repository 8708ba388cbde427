import type { AuditEntry } from '@shared/bolm-bridge';

const TYPING_TOOLS = ['os_type', 'os_keyboard_type'];
const MAX_TEXT = 300;
/** Of lists and objects, which else stay as they are. */
const MAX_JSON = 5000;

const lengthOf = (value: unknown): number => (typeof value === 'string' ? value.length : 0);

/** Typed text is never stored, other long texts are shortened. */
export const auditArgs = (tool: string, args: Record<string, unknown> = {}): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(args).map(([name, value]) => {
      if (name === 'text' && TYPING_TOOLS.includes(tool)) return ['text_length', lengthOf(value)];
      const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '');
      const long = text.length > (text === value ? MAX_TEXT : MAX_JSON);
      return [name, long ? `${text.slice(0, MAX_TEXT)}… (${text.length} Zeichen)` : value];
    }),
  );

/** An entry from the file, which older versions may have written with typed text; null for what is none. */
export function scrubStored(entry: AuditEntry | null): AuditEntry | null {
  const args = entry?.args;
  if (!entry || typeof entry.tool !== 'string' || typeof args !== 'object' || !args) return null;
  if (!TYPING_TOOLS.includes(entry.tool) || !('text' in args)) return entry;
  const { text, ...rest } = args;
  return { ...entry, args: { ...rest, text_length: lengthOf(text) } };
}
