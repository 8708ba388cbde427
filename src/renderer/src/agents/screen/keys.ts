import { latinKey } from '@/ui/latin-key';

type Keys = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'> & {
  getModifierState: (key: string) => boolean;
};

type KeyMessage = { type: 'text'; text: string } | { type: 'key'; keys: string };

const NAMES: Record<string, string> = {
  Enter: 'enter',
  Tab: 'tab',
  Escape: 'escape',
  Backspace: 'backspace',
  Delete: 'delete',
  Insert: 'insert',
  Home: 'home',
  End: 'end',
  PageUp: 'pageup',
  PageDown: 'pagedown',
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ' ': 'space',
};

export function isPasteShortcut(event: Omit<Keys, 'getModifierState'>, mac: boolean): boolean {
  const command = mac ? event.metaKey && !event.ctrlKey : event.ctrlKey && !event.metaKey;
  return command && !event.altKey && !event.shiftKey && latinKey(event) === 'v';
}

/** Returns whether the keys are Shift+Escape, which closes the dialog. All others are sent to the remote screen. */
export const isLeaveKey = (event: Pick<KeyboardEvent, 'key' | 'shiftKey'>): boolean =>
  event.key === 'Escape' && event.shiftKey;

/** Converts a key press for the remote screen, a Linux desktop; null for keys that do nothing on their own. */
export function keyMessage(event: Keys, mac: boolean): KeyMessage | null {
  const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
  if (isLeaveKey(event)) return null;
  const single = [...key].length === 1;
  // With AltGr, Control and Alt belong to the typed character, not to a shortcut. On a Mac, so does Option alone.
  const shortcut = ctrlKey || metaKey || (altKey && !mac);
  const typed = single && (event.getModifierState('AltGraph') || !shortcut);
  if (typed && key !== ' ') return { type: 'text', text: key };
  const name = NAMES[key] ?? (/^F\d{1,2}$/.test(key) || single ? latinKey(event) : null);
  if (!name) return null;
  const modifiers = [(ctrlKey || metaKey) && 'ctrl', altKey && 'alt', shiftKey && 'shift'];
  return { type: 'key', keys: [...modifiers.filter(Boolean), name].join('+') };
}
