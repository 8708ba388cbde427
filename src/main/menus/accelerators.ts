/*
 * Reduces accelerator strings to modifiers in a fixed order plus a key. `chord` does the parsing;
 * its result becomes either a spelling for comparison or a key press to send to a page, and
 * `accelerators` collects the spellings of a whole menu. The `mac` flag decides what `CmdOrCtrl`
 * means.
 */
import type { MenuNode } from './menu-model';

/**
 * This order is the order in every normalized chord, however the accelerator was written:
 * `Cmd+Ctrl+O` becomes `ctrl+cmd+o`.
 */
const MODIFIERS = ['ctrl', 'alt', 'shift', 'cmd'];
const SAME: Record<string, string> = { command: 'cmd', control: 'ctrl', option: 'alt' };

function chord(accel: string, mac: boolean): { modifiers: string[]; key: string } {
  const pieces = accel.split('+').map((piece) => {
    const name = piece.toLowerCase();
    if (name === 'cmdorctrl' || name === 'commandorcontrol') return mac ? 'cmd' : 'ctrl';
    return SAME[name] ?? name;
  });
  // `CmdOrCtrl++` splits into the modifier and two empty pieces, which the join turns back into
  // '+', so the plus key isn't lost.
  const rest = pieces.filter((piece) => !MODIFIERS.includes(piece));
  return { modifiers: MODIFIERS.filter((name) => pieces.includes(name)), key: rest.join('+') };
}

/** Returns the same spelling for the same key combination, so that duplicates in the menus can be found. */
export function normalizeAccel(accel: string, mac: boolean): string {
  const { modifiers, key } = chord(accel, mac);
  return [...modifiers, key].join('+');
}

type PressModifier = 'meta' | 'control' | 'alt' | 'shift';
const PRESSED: Record<string, PressModifier> = { cmd: 'meta', ctrl: 'control', alt: 'alt', shift: 'shift' };

/** Returns the key press that triggers this accelerator in a page. */
export function pressEvent(accel: string, mac: boolean): { keyCode: string; modifiers: PressModifier[] } {
  const { modifiers, key } = chord(accel, mac);
  return {
    keyCode: key.length === 1 ? key.toUpperCase() : key,
    modifiers: modifiers.map((name) => PRESSED[name]!),
  };
}

type ListedAccelerator = { chord: string; label: string; press: boolean };

export function accelerators(model: readonly MenuNode[], mac: boolean): ListedAccelerator[] {
  // Hidden entries are listed as well, because their accelerators work and could clash.
  return model.flatMap((node) => {
    if (node === 'separator') return [];
    const own = node.accel
      ? [{ chord: normalizeAccel(node.accel, mac), label: node.label ?? '', press: node.press === true }]
      : [];
    return [...own, ...accelerators(node.sub ?? [], mac)];
  });
}
