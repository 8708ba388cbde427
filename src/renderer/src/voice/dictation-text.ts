export interface TextSelection {
  start: number;
  end: number;
}

/** Matches text that can directly follow a word: a space, or a character that needs no space before it. */
export const ENDS_WORD = /^[\s.,;:!?)\]}]/;

/** Replaces the selection with dictated words, and adds spaces where words would run together. */
export function insertAtSelection(
  text: string,
  { start, end }: TextSelection,
  inserted: string,
): { text: string; caret: number } {
  const clamp = (at: number) => Math.max(0, Math.min(text.length, at));
  const [from, to] = [clamp(Math.min(start, end)), clamp(Math.max(start, end))];
  const words = inserted.trim();
  if (!words) return { text, caret: to };
  const [before, after] = [text.slice(0, from), text.slice(to)];
  const head = before + (before === '' || /\s$/.test(before) ? '' : ' ') + words;
  const gap = after === '' || ENDS_WORD.test(after) ? '' : ' ';
  return { text: head + gap + after, caret: head.length };
}

/** Returns the range of the last `length` characters before the caret, which may still change. */
export const unsureRange = (caret: number, length: number): { from: number; to: number } | null =>
  length > 0 ? { from: Math.max(0, caret - length), to: caret } : null;

const two = (value: number) => String(value).padStart(2, '0');

/** Formats a duration such as 0:05, 12:34 or 1:02:03. */
export function formatDuration(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  const [h, m, s] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return h ? `${h}:${two(m)}:${two(s)}` : `${m}:${two(s)}`;
}

export const dictationHotkeyLabel = (mac: boolean): string => (mac ? '⌘⇧D' : 'Ctrl+Shift+D');

export function isDictationHotkey(event: KeyboardEvent, mac: boolean): boolean {
  const { ctrlKey, metaKey, shiftKey, altKey, code, key } = event;
  const [held, free] = mac ? [metaKey, ctrlKey] : [ctrlKey, metaKey];
  return held && !free && shiftKey && !altKey && (code === 'KeyD' || key.toLowerCase() === 'd');
}
