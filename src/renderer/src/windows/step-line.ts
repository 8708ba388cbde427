/*
 * Picks the wording for one reported step and, for key presses, the labels of the shortcut.
 * stepLine reduces the step to a known kind, prefers a text that names the target and falls back
 * to the plain text of that kind. Shortcuts go through formatKeys, which reads one table per
 * platform and translates the German labels in it last.
 */
import { type CapsuleStep, STEP_KINDS, type StepKind } from '@shared/capsule/step';
import { type OverlayLang, type OverlayText, overlayText } from './i18n-overlay';

const ARROWS = { up: '↑', down: '↓', left: '←', right: '→' };

const MAC_KEYS: Record<string, string> = {
  ...ARROWS,
  cmd: '⌘',
  command: '⌘',
  meta: '⌘',
  super: '⌘',
  ctrl: '⌃',
  control: '⌃',
  alt: '⌥',
  option: '⌥',
  opt: '⌥',
  shift: '⇧',
  enter: '↩',
  return: '↩',
  tab: '⇥',
  escape: 'esc',
  esc: 'esc',
  backspace: '⌫',
  delete: '⌦',
  space: 'Leertaste',
};

const PC_KEYS: Record<string, string> = {
  ...ARROWS,
  cmd: 'Strg',
  command: 'Strg',
  meta: 'Win',
  super: 'Win',
  ctrl: 'Strg',
  control: 'Strg',
  alt: 'Alt',
  option: 'Alt',
  opt: 'Alt',
  shift: 'Umschalt',
  enter: 'Enter',
  return: 'Enter',
  tab: 'Tab',
  escape: 'Esc',
  esc: 'Esc',
  backspace: 'Rück',
  delete: 'Entf',
  space: 'Leertaste',
};

const ENGLISH_KEYS: Record<string, string> = {
  Leertaste: 'Space',
  Strg: 'Ctrl',
  Umschalt: 'Shift',
  Rück: 'Backspace',
  Entf: 'Del',
};

/** Returns a shortcut with its keys labelled as on the platform's keyboards. */
export function formatKeys(keys: readonly string[], platform: string, lang: OverlayLang): string {
  const mac = platform === 'darwin';
  const names = mac ? MAC_KEYS : PC_KEYS;
  const parts = keys.map((key) => {
    const name = key.trim();
    const lower = name.toLowerCase();
    // The own-property check keeps a key called "constructor" from finding what objects inherit.
    const known = Object.hasOwn(names, lower) ? names[lower] : undefined;
    const shown = known ?? (name.length === 1 ? name.toUpperCase() : name);
    // Only labels from the table are translated; a name the table lacks is shown as it came, apart
    // from a single letter's capital.
    return lang === 'en' && known ? (ENGLISH_KEYS[shown] ?? shown) : shown;
  });
  if (!mac) return parts.join('+');
  // Symbols stand together, but one longer label separates them all: cmd, shift, p gives "⌘⇧P",
  // while cmd, esc gives "⌘ esc".
  return parts.join(parts.every((part) => part.length === 1) ? '' : ' ');
}

const WITH_TARGET: Partial<Record<StepKind, OverlayText>> = {
  clickLabel: 'overlay.step.clickLabel',
  scan: 'overlay.step.scanApp',
  launch: 'overlay.step.launchTarget',
  listFiles: 'overlay.step.listFilesTarget',
  readFile: 'overlay.step.readFileTarget',
  writeFile: 'overlay.step.writeFileTarget',
  deleteFile: 'overlay.step.deleteFileTarget',
  uploadFile: 'overlay.step.uploadFileTarget',
};

/** Returns a line that says what an agent is doing on this computer. */
export function stepLine(step: CapsuleStep, lang: OverlayLang, platform: string): string {
  const kind = STEP_KINDS.includes(step.kind) ? step.kind : 'other';
  if (kind === 'keys' && step.keys?.length)
    return overlayText(lang, 'overlay.step.keysTarget', { target: formatKeys(step.keys, platform, lang) });
  const withTarget = WITH_TARGET[kind];
  if (withTarget && step.target) return overlayText(lang, withTarget, { target: step.target });
  // Without a target, clickLabel borrows the text of a plain click, since its own text expects a
  // label.
  return overlayText(lang, `overlay.step.${kind === 'clickLabel' ? 'click' : kind}`);
}
