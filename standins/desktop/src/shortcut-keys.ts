/**
 * Decides which menu item a key press triggers. An accelerator string is split into modifiers and
 * one key, which are compared with the press, and the menu tree is searched depth first with that
 * comparison.
 */
export interface KeyInput {
  key: string;
  code: string;
  shift: boolean;
  control: boolean;
  alt: boolean;
  meta: boolean;
}

const names: Record<string, string> = {
  plus: '+',
  esc: 'escape',
  return: 'enter',
  space: ' ',
  up: 'arrowup',
  down: 'arrowdown',
  left: 'arrowleft',
  right: 'arrowright',
};

/** Whether a key press matches an accelerator such as `CmdOrCtrl+Shift+K`. */
export function isShortcut(accelerator: string, input: KeyInput): boolean {
  // A plus sign is both separator and key. `Ctrl++` becomes `ctrl+plus`, which splits into `ctrl`
  // and `plus` instead of leaving empty parts.
  const parts = accelerator.toLowerCase().replace(/\+\+$/, '+plus').split('+');
  const key = parts.pop() ?? '';
  const isMac = process.platform === 'darwin';
  const held = { shift: false, control: false, alt: false, meta: false };
  for (const part of parts) {
    if (part === 'shift') held.shift = true;
    else if (part === 'alt' || part === 'option' || part === 'altgr') held.alt = true;
    else if (part === 'ctrl' || part === 'control') held.control = true;
    else if (part === 'cmdorctrl' || part === 'commandorcontrol') held[isMac ? 'meta' : 'control'] = true;
    else held.meta = true;
  }
  const wanted = names[key] ?? key;
  // Accepts the typed character or the physical key. `Shift+1` may type `!`, but the code `Digit1`
  // still gives `1`.
  const pressed = [input.key.toLowerCase(), input.code.toLowerCase().replace(/^(key|digit)/, '')];
  // Ignore Shift for "+", because only some keyboard layouts need it there.
  const shiftFits = held.shift === input.shift || wanted === '+';
  // Modifiers must match exactly, so Ctrl+Shift+K doesn't trigger `Ctrl+K`.
  return (
    pressed.includes(wanted) &&
    shiftFits &&
    held.control === input.control &&
    held.alt === input.alt &&
    held.meta === input.meta
  );
}

interface ShortcutItem<Item> {
  enabled: boolean;
  visible: boolean;
  accelerator: string | null;
  registerAccelerator: boolean;
  submenu?: { items: Item[] } | undefined;
}

export function findShortcut<Item extends ShortcutItem<Item>>(
  items: Item[],
  input: KeyInput,
): Item | undefined {
  for (const item of items) {
    // A disabled or hidden item also takes its whole submenu out of the search.
    if (!item.enabled || !item.visible) continue;
    if (item.submenu) {
      const found = findShortcut(item.submenu.items, input);
      if (found) return found;
    } else if (item.accelerator && item.registerAccelerator && isShortcut(item.accelerator, input))
      return item;
  }
  return undefined;
}
