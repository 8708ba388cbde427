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

/** This leaves the picture by keys alone: everything else belongs to the remote screen. */
export const isLeaveKey = (event: Pick<KeyboardEvent, 'key' | 'shiftKey'>): boolean =>
  event.key === 'Escape' && event.shiftKey;

/** What a key press means on the remote screen, which is a Linux desktop; none for keys that mean nothing alone. */
export function keyMessage(event: Keys, mac: boolean): KeyMessage | null {
  const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
  if (isLeaveKey(event)) return null;
  const single = [...key].length === 1;
  // With AltGr, Control and Alt are part of the sign, not of a shortcut. So is Option alone.
  const shortcut = ctrlKey || metaKey || (altKey && !mac);
  const typed = single && (event.getModifierState('AltGraph') || !shortcut);
  if (typed && key !== ' ') return { type: 'text', text: key };
  const name = NAMES[key] ?? (/^F\d{1,2}$/.test(key) || single ? latinKey(event) : null);
  if (!name) return null;
  const modifiers = [(ctrlKey || metaKey) && 'ctrl', altKey && 'alt', shiftKey && 'shift'];
  return { type: 'key', keys: [...modifiers.filter(Boolean), name].join('+') };
}
