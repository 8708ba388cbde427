import { APP_ID } from '@shared/app-id';
import type { ScreenSnapshot, SnapshotApp, SnapshotWindow } from '../desktop/snapshot';
import { PLATFORM } from '../platform';
import { Refusal } from '../refusal';
import { textOf } from '../values';
import * as apps from './protected-apps';

const norm = (text: unknown): string => textOf(text).normalize('NFC').toLowerCase();

const isOneOf = (app: SnapshotApp, bundles: string[], names: string[] = []): boolean =>
  bundles.includes(norm(app.bundle)) || names.includes(norm(app.name));

const isOwnApp = (app: SnapshotApp, ownPids: ReadonlySet<number>): boolean =>
  ownPids.has(app.pid) || isOneOf(app, [APP_ID, 'zavi bolm.exe'], ['zavi bolm']);

const isDialog = ({ cls }: SnapshotApp): boolean => cls === '#32770';

/** Windows' warning before a downloaded program runs. It has no program of its own, so its title identifies it. */
const isRunWarning = (app: SnapshotApp): boolean =>
  isDialog(app) && apps.WIN_WARNING_TITLES.some((title) => norm(app.title).endsWith(title));

const isSecurityDialog = (app: SnapshotApp, platform: NodeJS.Platform): boolean =>
  platform === 'win32'
    ? isOneOf(app, apps.WIN_SECURITY_DIALOG_EXES) || isRunWarning(app)
    : isOneOf(app, apps.SECURITY_DIALOG_BUNDLES, apps.SECURITY_DIALOG_NAMES);

const isScreenKeyboard = (app: SnapshotApp, platform: NodeJS.Platform): boolean =>
  platform === 'win32'
    ? isOneOf(app, apps.WIN_SCREEN_KEYBOARDS)
    : isOneOf(app, apps.SCREEN_KEYBOARD_BUNDLES, apps.SCREEN_KEYBOARD_NAMES);

/** Whether this is a dialog for running a command. The Task Manager's other dialogs have the app's name as title. */
const isRunDialog = (app: SnapshotApp): boolean =>
  isDialog(app) &&
  ((isOneOf(app, ['taskmgr.exe']) && norm(app.title) !== norm(app.name)) ||
    (isOneOf(app, ['explorer.exe']) && apps.WIN_RUN_TITLES.includes(norm(app.title))));

const isConsole = ({ cls }: SnapshotApp): boolean => apps.WIN_CONSOLE_CLASSES.includes(norm(cls));

/** Whether what is typed into this app runs as a command. */
export function isTerminal(app: SnapshotApp | null, platform = PLATFORM): boolean {
  if (!app) return false;
  return platform === 'win32'
    ? isOneOf(app, apps.WIN_TERMINAL_EXES) || isConsole(app) || isRunDialog(app)
    : isOneOf(app, apps.TERMINAL_BUNDLES, apps.TERMINAL_NAMES);
}

/** Whether this is the file manager, which may run pasted text: on macOS, "Go to Folder" opens whatever it names. */
export const isFileManager = (app: SnapshotApp | null, platform = PLATFORM): boolean =>
  app !== null &&
  (platform === 'win32'
    ? isOneOf(app, apps.WIN_FILE_MANAGERS)
    : isOneOf(app, ['com.apple.finder'], ['finder']));

/** Whether this is the Start menu of Windows, or its search, which gets whatever is typed there. */
export const isStartMenu = (app: SnapshotApp | null): boolean =>
  app !== null && isOneOf(app, apps.WIN_START_MENU);

/**
 * Whether two apps are the same. So are the Start menu of Windows and its search, but not a folder and the desktop,
 * which belong to one program.
 */
export const isSameApp = (app: SnapshotApp | null, other: SnapshotApp): boolean =>
  app !== null &&
  ((app.pid === other.pid && (!isFileManager(app) || norm(app.cls) === norm(other.cls))) ||
    (isStartMenu(app) && isStartMenu(other)));

const isFileMenu = (window: SnapshotWindow, platform: NodeJS.Platform): boolean =>
  isFileManager(window, platform) &&
  (platform === 'win32' ? !apps.WIN_EXPLORER_CLASSES.includes(norm(window.cls)) : window.layer > 0);

const OWN_WINDOW = new Refusal(
  'Fenster von Zavi Bolm (Freigaben und Einstellungen) bedient der Agent nicht.',
  "agents don't operate Zavi Bolm's own windows.",
);

export const OTHER_APP = new Refusal(
  'Inzwischen ist eine andere App vorne als bei der Anfrage -- nichts getan. Erst neu hinsehen, dann wieder anfragen.',
  'Another app was in front by then. Nothing was done.',
  'Inzwischen war eine andere App vorne. Es wurde nichts getan.',
);

export const TERMINAL_APPEARED = new Refusal(
  'Inzwischen ist ein Terminal vorne -- Eingabe dort gilt als Shell-Befehl und braucht eine eigene Freigabe. Erneut anfragen.',
  'A terminal has come to the front, which needs its own approval.',
  'Inzwischen ist ein Terminal vorne, das eine eigene Freigabe braucht.',
);

export const TERMINAL_PASTE = new Refusal(
  'Das könnte die Zwischenablage ins Terminal einfügen (wie ein Shell-Befehl) -- dafür os_run_command oder Tasten benutzen. Ein offenes Menü schließt Esc.',
  'this could paste into the terminal.',
  'Das könnte ins Terminal einfügen.',
);

export const CLIPBOARD_CHANGED = new Refusal(
  'Die Zwischenablage hat sich seit der Freigabe geändert -- nichts eingefügt.',
  'The clipboard has changed since it was approved. Nothing was pasted.',
);

const notOperated = (app: SnapshotApp, why: string) =>
  new Refusal(
    `${nameOf(app)} bedient der Agent nicht (${why}).`,
    `agents don't operate ${nameOf(app)}.`,
    `${nameOf(app)} bedienen Agents nicht.`,
  );

/** Returns why agents can't operate this app, or null. In a protected app, they could grant themselves permissions. */
function protectedReason(
  app: SnapshotApp,
  ownPids: ReadonlySet<number>,
  platform: NodeJS.Platform,
): Refusal | null {
  if (isOwnApp(app, ownPids)) return OWN_WINDOW;
  if (isSecurityDialog(app, platform))
    return new Refusal(
      `Sicherheitsdialog des Systems (${nameOf(app)}) -- das bestätigt nur der Mensch.`,
      `security dialog of the system (${nameOf(app)}), only a person answers it.`,
    );
  if (platform === 'win32')
    return isOneOf(app, apps.WIN_PROTECTED_EXES)
      ? notOperated(app, 'Einstellungen, Sicherheit, Registry')
      : null;
  return isOneOf(app, apps.PROTECTED_APP_BUNDLES, apps.PROTECTED_APP_NAMES)
    ? notOperated(app, 'Datenschutz, Passwörter, Sicherheit')
    : null;
}

const nameOf = ({ name, bundle }: SnapshotApp): string => name || bundle || '';

const isVisible = ({ alpha }: SnapshotWindow): boolean => alpha !== 0;

const contains = (window: SnapshotWindow, x: number, y: number): boolean =>
  x >= window.x && x < window.x + window.width && y >= window.y && y < window.y + window.height;

interface PointerOptions {
  platform?: NodeJS.Platform;
  /** The mouse button; missing for scrolling. */
  button?: string;
  /** Whether the window lets input through at this point. */
  passThrough?(window: SnapshotWindow): boolean;
}

/** Returns why agents can't click or scroll at this point, or null. */
export function pointerBlockReason(
  { windows }: ScreenSnapshot,
  x: number,
  y: number,
  ownPids: ReadonlySet<number>,
  { platform = PLATFORM, button, passThrough }: PointerOptions = {},
): Refusal | null {
  for (const window of windows) {
    if (!contains(window, x, y) || passThrough?.(window)) continue;
    const reason = protectedReason(window, ownPids, platform);
    if (reason) return reason;
    if (!isVisible(window)) continue;
    if (isScreenKeyboard(window, platform))
      return notOperated(window, 'Bildschirmtastatur, für Text gibt es os_type');
    if (platform === 'win32' && button === 'right' && isTerminal(window, platform))
      return new Refusal(
        'Rechtsklick fügt in Windows-Terminals die Zwischenablage ein (wie ein Shell-Befehl) -- dafür Strg+V mit Freigabe benutzen.',
        'a right click would paste into the terminal.',
        'Ein Rechtsklick würde ins Terminal einfügen.',
      );
    // An ordinary window takes the click. Another app's overlay may let it through to the windows behind.
    if (window.layer === 0) return null;
  }
  return null;
}

/** Returns the windows that a click here may reach, front to back. The first ordinary window is the last of them. */
export function windowsAt(
  windows: SnapshotWindow[],
  x: number,
  y: number,
  passThrough: PointerOptions['passThrough'],
): SnapshotWindow[] {
  const there = windows.filter(
    (window) => contains(window, x, y) && isVisible(window) && !passThrough?.(window),
  );
  const last = there.findIndex(({ layer }) => layer === 0);
  return last < 0 ? there : there.slice(0, last + 1);
}

export const MAC_MENU_LAYER = 101;

/** On Windows, a console's menu belongs to the program that runs in the console. */
const isConsoleMenu = ({ cls, pid }: SnapshotWindow, windows: SnapshotWindow[]): boolean =>
  cls === '#32768' && windows.some((window) => window.pid === pid && isConsole(window));

/** Whether this is a terminal's menu, which may paste. */
export function isTerminalMenu(
  window: SnapshotWindow,
  windows: SnapshotWindow[],
  platform = PLATFORM,
): boolean {
  if (isConsoleMenu(window, windows)) return true;
  if (!isTerminal(window, platform)) return false;
  if (platform !== 'win32') return window.layer === MAC_MENU_LAYER;
  const cls = norm(window.cls);
  if (isConsole(window) || apps.WIN_HIDDEN_CLASSES.includes(cls)) return false;
  return cls === apps.WIN_MENU_CLASS || !norm(window.title);
}

/** Returns the terminal that a click here reaches, in front or not. Its menu may paste a text, which then runs. */
export function terminalAt(
  { windows }: ScreenSnapshot,
  x: number,
  y: number,
  { platform = PLATFORM, passThrough, button }: PointerOptions = {},
): SnapshotWindow | null {
  const found = windowsAt(windows, x, y, passThrough).find(
    (window) =>
      isTerminal(window, platform) ||
      isConsoleMenu(window, windows) ||
      (button === 'right' && hasPastingTerminal(window, platform)),
  );
  return found ?? null;
}

/** Whether this is an editor that pastes into its terminal on a right click. */
export const hasPastingTerminal = (app: SnapshotApp | null, platform = PLATFORM): boolean =>
  app !== null && platform === 'win32' && isOneOf(app, apps.WIN_EDITORS);

/** Returns the file manager's menu that a click here reaches, or null. */
export const fileMenuAt = (
  { windows }: ScreenSnapshot,
  x: number,
  y: number,
  { platform = PLATFORM, passThrough }: PointerOptions = {},
): SnapshotWindow | null =>
  windowsAt(windows, x, y, passThrough).find((window) => isFileMenu(window, platform)) ?? null;

const isOpen = (window: SnapshotWindow): boolean =>
  isVisible(window) && window.width > 1 && window.height > 1;

/** Returns the file manager's open menu, wherever it is on the screen, or null. */
export const openFileMenu = ({ windows }: ScreenSnapshot, platform = PLATFORM): SnapshotWindow | null =>
  windows.find((window) => isFileMenu(window, platform) && isOpen(window)) ?? null;

/** Returns a terminal's open menu, wherever it is on the screen, or null. */
export const openTerminalMenu = ({ windows }: ScreenSnapshot, platform = PLATFORM): SnapshotWindow | null =>
  windows.find((window) => isTerminalMenu(window, windows, platform) && isOpen(window)) ?? null;

/** Returns why agents can't press keys now, or null. Security dialogs get key presses even behind another app. */
export function keyboardBlockReason(
  { front, windows }: ScreenSnapshot,
  ownPids: ReadonlySet<number>,
  platform = PLATFORM,
): Refusal | null {
  if (!front)
    return new Refusal(
      'Unklar, welche App vorne ist -- Tastatur gesperrt.',
      "it isn't clear which app is in front, so no keys are pressed.",
    );
  const reason = protectedReason(front, ownPids, platform);
  if (reason) return reason;
  const dialog = windows.find((window) => isSecurityDialog(window, platform) && isOpen(window));
  return dialog
    ? new Refusal(
        `Sicherheitsdialog des Systems offen (${nameOf(dialog)}) -- Tastatur gesperrt.`,
        `a security dialog of the system is open (${nameOf(dialog)}), so no keys are pressed.`,
      )
    : null;
}

/** Whether these keys paste the clipboard. */
export function isPasteCombo(keys: unknown, platform = PLATFORM): boolean {
  if (!Array.isArray(keys)) return false;
  const pressed = keys.map(norm);
  const hasOne = (names: string[]) => pressed.some((key) => names.includes(key));
  if (platform !== 'win32')
    return hasOne(['v']) && (hasOne(apps.PASTE_MODS) || (hasOne(apps.MAC_CONTROL) && hasOne(apps.SHIFT)));
  // On a Greek or Russian keyboard, the key V types another letter.
  const letterV = pressed.some((key) => key === 'v' || /^(?!\p{ASCII})\p{L}$/u.test(key));
  // Any other key counts as Shift, since Shift has several names, and characters such as "!" include it.
  const shifted = pressed.some((key) => !['insert', 'ins', ...apps.WIN_PASTE_MODS].includes(key));
  return (letterV && hasOne(apps.WIN_PASTE_MODS)) || (hasOne(['insert', 'ins']) && shifted);
}

/** Whether these keys type a character. With such keys, an agent could spell a command that nothing checks. */
export function typesText(keys: unknown, platform = PLATFORM): boolean {
  if (!Array.isArray(keys)) return false;
  // From one of these keys on, the keys are a shortcut and type no text. The Windows key is left out: with V, it opens
  // the clipboard history.
  const held = platform === 'win32' ? apps.WIN_PASTE_MODS : [...apps.PASTE_MODS, ...apps.MAC_CONTROL];
  const pressed = keys.map((key) => norm(key) || 'space');
  const shortcut = pressed.findIndex((key) => held.includes(key));
  return pressed
    .slice(0, shortcut < 0 ? undefined : shortcut)
    .some((key) => key === 'space' || (key.length === 1 && !'⇧⌥'.includes(key)));
}
