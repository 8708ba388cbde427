import { latinKey } from '@/ui/latin-key';
import type { NavDirection } from './nav-entries';

type FieldText = 'text' | 'empty' | 'none';

const WITHOUT_TEXT = new Set([
  'checkbox',
  'radio',
  'button',
  'submit',
  'reset',
  'range',
  'color',
  'file',
  'image',
]);

/** Returns whether the target is a text field, and if so, whether it has text in which the arrows move the cursor. */
export function fieldTextState(target: EventTarget | null): FieldText {
  if (target instanceof HTMLTextAreaElement) return target.value ? 'text' : 'empty';
  if (target instanceof HTMLInputElement) {
    if (WITHOUT_TEXT.has(target.type)) return 'none';
    return target.value ? 'text' : 'empty';
  }
  if (target instanceof HTMLElement && target.isContentEditable)
    return target.textContent?.trim() ? 'text' : 'empty';
  return 'none';
}

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>;

/** Returns the direction of a bracket key. Where it is a dead key, only its position identifies it. */
function bracket({ key: pressed, code }: KeyPress): NavDirection | null {
  const key = latinKey({ key: pressed, code });
  const unnamed = pressed === 'Dead' || pressed === 'Unidentified';
  if (key === '[' || (unnamed && code === 'BracketLeft')) return -1;
  if (key === ']' || (unnamed && code === 'BracketRight')) return 1;
  return null;
}

const ARROWS: Record<string, NavDirection> = { ArrowLeft: -1, ArrowRight: 1 };
const BROWSER_KEYS: Record<string, NavDirection> = { BrowserBack: -1, BrowserForward: 1 };

export function navKeyDirection(event: KeyPress, mac: boolean, focus: FieldText): NavDirection | null {
  const { key, metaKey, ctrlKey, altKey, shiftKey } = event;
  const browser = BROWSER_KEYS[key];
  if (browser) return browser;
  if (shiftKey) return null;
  const arrow = ARROWS[key] ?? null;
  if (mac) {
    if (!metaKey || ctrlKey) return null;
    if (arrow) return altKey || focus === 'text' ? null : arrow;
    return bracket(event);
  }
  if (metaKey || ctrlKey === altKey) return null;
  return altKey ? arrow : bracket(event);
}
