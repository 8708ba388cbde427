/*
 * Tests the guards that decide from a snapshot of the screen whether an agent may click or press
 * keys, and the helpers that recognise terminals, menus and text-producing keys. Each table row
 * builds a small stack of windows, front to back, and hands it to one guard with a fixed platform,
 * so results don't depend on the machine. Refusals are recognised by a fragment of their German
 * message, and some tests also check the English text made by blocked(). The fixtures are shared
 * and never changed; rows that need a variant spread a copy.
 */
import { expect, test } from 'vitest';
import type { SnapshotApp, SnapshotWindow } from '../desktop/snapshot';
import { blocked } from '../refusal';
import {
  fileMenuAt,
  isPasteCombo,
  isTerminal,
  keyboardBlockReason,
  openTerminalMenu,
  pointerBlockReason,
  terminalAt,
  typesText,
} from './input-guard';

/**
 * Each app gets pid 9 unless a row overrides it, so windows in one snapshot count as the same
 * process. Console menus are matched by pid, so this matters there.
 */
const app = (name: string, bundle: string | null = null): SnapshotApp => ({ pid: 9, name, bundle });
/**
 * The name doubles as the bundle, so a window can match a list of either kind. It covers x and y
 * from 0 to 99 on layer 0, and without an alpha it counts as visible. Overrides come last and win.
 */
const window = (name: string, more: Partial<SnapshotWindow> = {}): SnapshotWindow => ({
  ...app(name, name),
  layer: 0,
  x: 0,
  y: 0,
  width: 100,
  height: 100,
  ...more,
});
/**
 * Must hold the pid of the stage but not 9, or every other window would be refused as the
 * application's own.
 */
const own = new Set([1]);
const editor = window('Editor');
const settings = window('Systemeinstellungen');
const dialog = window('SecurityAgent');
/**
 * A layer other than 0 doesn't end the search, so the windows behind the Dock are checked too.
 */
const dock = window('Dock', { layer: 20 });
const stage = window('Stage', { pid: 1 });

type Click = [what: string, windows: SnapshotWindow[], refused: string | null];

// The click is at 50,50. Protection is checked before visibility, so the application's own window
// refuses even with alpha 0, while a transparent editor is skipped and the search goes on behind
// it. The right edge is exclusive: width 50 covers x up to 49 and misses the point, width 51 hits
// it.
test.each<Click>([
  ['an app in front of a security dialog', [editor, dialog], null],
  ['the Dock over nothing', [dock], null],
  ['the Dock over the settings', [dock, settings], 'Systemeinstellungen bedient'],
  ['a transparent window over the settings', [{ ...editor, alpha: 0 }, settings], 'Systemeinstellungen'],
  ['a transparent window of this application', [{ ...stage, alpha: 0 }, editor], 'Fenster von Zavi Bolm'],
  ['this application by name', [window('Zavi Bolm ')], 'Fenster von Zavi Bolm'],
  ['a nameless app', [window('', { bundle: 'com.apple.tccd' })], '(com.apple.tccd)'],
  ['beside a window', [window('SecurityAgent', { width: 50 })], null],
  ['the last point of a window', [window('SecurityAgent', { width: 51 })], 'SecurityAgent'],
])('clicks are refused on protected windows only: %s', (_what, windows, refused) => {
  const reason = pointerBlockReason({ front: null, windows }, 50, 50, own, { platform: 'darwin' });
  if (refused) expect(reason?.message).toContain(refused);
  else expect(reason).toBeNull();
  // A further colon, a German quotation mark or an "ä" after the prefix would mean that German
  // text got into the English sentence.
  if (reason) expect(blocked(reason).english).toMatch(/^Blocked: (agents don't|security dialog)[^:„ä]*\.$/);
});

// Unlike protected apps, a screen keyboard counts only when visible, so the one with alpha 0 is
// skipped and the editor behind it takes the click.
test.each<[string, NodeJS.Platform, SnapshotWindow[], boolean]>([
  ['the accessibility keyboard', 'darwin', [window('Assistive Control', { layer: 2997 }), editor], true],
  ['the keyboard viewer', 'darwin', [window('', { bundle: 'com.apple.KeyboardViewer', layer: 20 })], true],
  ['an app over the keyboard viewer', 'darwin', [editor, window('Keyboard Viewer')], false],
  ['what only helps such a keyboard', 'darwin', [window('Assistive Control', { alpha: 0 }), editor], false],
  ['the on-screen keyboard of Windows', 'win32', [window('osk.exe'), window('cmd.exe')], true],
  ['the touch keyboard', 'win32', [window('Touch Keyboard'), window('notepad.exe')], true],
  ['where the touch keyboard waits unseen', 'win32', [window('TextInputHost.exe', { layer: 1 })], false],
])('clicks are refused on visible on-screen keyboards only: %s', (_what, platform, windows, types) => {
  const reason = pointerBlockReason({ front: null, windows }, 50, 50, own, { platform, button: 'left' });
  // Of the pointer refusals, only the one for screen keyboards mentions os_type, which tells it
  // apart from the others.
  expect(reason?.message.includes('os_type') ?? false).toBe(types);
  if (reason) expect(blocked(reason).english).toMatch(/^Blocked: agents don't operate [^:„äü]*\.$/);
});

test('a click that passes through the stage is checked against the window behind it', () => {
  const click = (behind: SnapshotWindow) =>
    pointerBlockReason({ front: null, windows: [stage, behind] }, 5, 5, own, {
      // The stage has an own pid and would be refused at once; letting input through skips it
      // before that check.
      passThrough: ({ pid }) => pid === 1,
    });
  expect(click(editor)).toBeNull();
  expect(click(dialog)?.message).toContain('Sicherheitsdialog');
});

/**
 * Only 5 wide, so a click at 50,50 misses it. Its menu must still be recognised, because the
 * console with the same pid is looked up among all windows, not just those under the point.
 */
const python = window('python.exe', { cls: 'ConsoleWindowClass', width: 5 });

// The first visible window on layer 0 is the last that a click can reach. The narrow editor
// doesn't cover the point, so the terminal behind it is found; the full-size editor hides it. The
// last row fails to match because pid 2 has no console.
test.each<[string, SnapshotWindow[], boolean]>([
  ['behind the app in front', [window('Editor', { width: 5 }), window('Terminal')], true],
  ["a terminal's menu over an editor", [window('Terminal', { layer: 101 }), editor], true],
  ['covered by an editor', [editor, window('Terminal')], false],
  ["a console program's menu", [window('python.exe', { cls: '#32768' }), python], true],
  ['the menu of another program', [window('Editor', { pid: 2, cls: '#32768' }), python], false],
])('finds the terminal that a click reaches: %s', (_what, windows, reaches) => {
  expect(terminalAt({ front: editor, windows }, 50, 50, { platform: 'darwin' }) !== null).toBe(reaches);
});

const wt = (cls: string, more: Partial<SnapshotWindow> = {}) =>
  window('WindowsTerminal.exe', { cls, ...more });

// On macOS only layer 101 is a menu, so a terminal floating on layer 3 isn't. On Windows, a
// terminal window whose class settles nothing is judged by its title: HwndWrapper without one is a
// menu, with "ISE" it isn't.
test.each<[string, NodeJS.Platform, SnapshotWindow[], boolean]>([
  ['a menu', 'darwin', [window('Terminal', { layer: 101 }), editor], true],
  ['a floating window', 'darwin', [window('iTerm2', { layer: 3 })], false],
  ["an editor's menu", 'darwin', [window('Editor', { layer: 101 }), window('Terminal')], false],
  ['a menu', 'win32', [wt('Xaml_WindowedPopupClass', { title: 'PopupHost' })], true],
  ['its window', 'win32', [wt('CASCADIA_HOSTING_WINDOW_CLASS')], false],
  ['an invisible console', 'win32', [window('OpenConsole.exe', { cls: 'PseudoConsoleWindow' })], false],
  ['a menu', 'win32', [window('powershell_ise.exe', { cls: 'HwndWrapper' })], true],
  ['its window', 'win32', [window('powershell_ise.exe', { cls: 'HwndWrapper', title: 'ISE' })], false],
  ["a console program's menu", 'win32', [window('python.exe', { cls: '#32768' }), python], true],
])("recognises a terminal's open menu: %s on %s", (_what, platform, windows, isMenu) =>
  expect(openTerminalMenu({ front: editor, windows }, platform) !== null).toBe(isMenu),
);

const explorer = (cls: string) => window('explorer.exe', { cls });

// On Windows, any class of the file manager that isn't listed as an ordinary one counts as a menu,
// so unfamiliar popups are caught. On macOS, any layer above 0 does.
test.each<[string, NodeJS.Platform, SnapshotWindow[], boolean]>([
  ["Explorer's menu", 'win32', [explorer('#32768'), explorer('CabinetWClass')], true],
  ['its newer menu', 'win32', [explorer('Microsoft.UI.Content.PopupWindowSiteBridge')], true],
  ['its folder', 'win32', [explorer('CabinetWClass')], false],
  ['the taskbar', 'win32', [explorer('Shell_TrayWnd')], false],
  [
    "the Start menu's search",
    'win32',
    [window('SearchHost.exe', { cls: 'Windows.UI.Core.CoreWindow' })],
    true,
  ],
  ["an editor's menu over a folder", 'win32', [window('notepad.exe', { cls: '#32768' })], false],
  ["Finder's menu", 'darwin', [window('Finder', { layer: 101 }), editor], true],
  ['its folder', 'darwin', [window('Finder')], false],
])("finds the file manager's menu that a click reaches: %s", (_what, platform, windows, reaches) =>
  expect(fileMenuAt({ front: null, windows }, 50, 50, { platform }) !== null).toBe(reaches),
);

// The title counts only at its end and only in a window of class #32770. That is why a browser tab
// whose title ends in the same words is let through.
test.each([
  ['smartscreen.exe', 'Shell_Dialog', '', true],
  ['explorer.exe', '#32770', 'Datei öffnen - Sicherheitswarnung', true],
  ['chrome.exe', '#32770', 'Open File - Security Warning', true],
  ['chrome.exe', 'Chrome_WidgetWin_1', 'What is a security warning', false],
  ['explorer.exe', '#32770', 'Datei öffnen', false],
])('input is refused only for warnings about downloaded programs: %s %s %s', (name, cls, title, refused) => {
  // The editor is in front and the warning only in the window list, so the keyboard guard has to
  // look beyond the front app.
  const snapshot = { front: editor, windows: [window(name, { cls, title })] };
  const reasons = [
    pointerBlockReason(snapshot, 5, 5, own, { platform: 'win32', button: 'left' }),
    keyboardBlockReason(snapshot, own, 'win32'),
  ];
  expect(reasons.map((reason) => reason?.message.includes('Sicherheitsdialog') ?? false)).toEqual([
    refused,
    refused,
  ]);
});

test('a right click on a Windows terminal is refused, because it would paste', () => {
  const click = (name: string, button: string) =>
    pointerBlockReason({ front: null, windows: [window(name)] }, 5, 5, own, { platform: 'win32', button });
  expect(click('cmd.exe', 'right')?.message).toContain('Zwischenablage');
  expect(click('cmd.exe', 'left')).toBeNull();
  expect(click('notepad.exe', 'right')).toBeNull();
  // The check for protected apps comes before the one for the button, so a left click is refused
  // here too.
  expect(click('Regedit.exe', 'left')?.message).toContain('Registry');
});

// A dialog behind the editor blocks keys although it wouldn't block a click on the editor. It must
// be open, though: alpha 0 or a width of 1 doesn't count. The keychain's name has a decomposed
// "ü", which matches only because names are normalised to NFC.
test.each<[string, SnapshotApp | null, SnapshotWindow[], string | null]>([
  ['no app in front', null, [], 'Unklar'],
  ['an editor', editor, [editor], null],
  ['an editor over a security dialog', editor, [editor, dialog], 'offen (SecurityAgent)'],
  [
    'an invisible security dialog',
    editor,
    [
      { ...dialog, alpha: 0 },
      { ...dialog, width: 1 },
    ],
    null,
  ],
  ['the keychain', app('Schlüsselbundverwaltung'.normalize('NFD')), [], 'bedient der Agent nicht'],
])('keys are refused for protected apps and open security dialogs: %s', (_what, front, windows, refused) => {
  const reason = keyboardBlockReason({ front, windows }, own, 'darwin');
  if (refused) expect(reason?.message).toContain(refused);
  else expect(reason).toBeNull();
});

// A run dialog of the Task Manager is one whose title differs from the app's name, so "Neuen Task
// erstellen" counts and "Task-Manager" doesn't. Explorer's dialogs need a listed title instead.
test.each<[NodeJS.Platform, SnapshotApp | null, boolean]>([
  ['darwin', app('Terminal'), true],
  ['darwin', app('', 'com.googlecode.iterm2'), true],
  ['darwin', app('Skripteditor'), true],
  ['darwin', app('', 'com.apple.Automator'), true],
  ['darwin', app('Kurzbefehle'), true],
  ['darwin', app('Editor'), false],
  ['darwin', null, false],
  ['win32', app('Terminal', 'WindowsTerminal.exe'), true],
  ['win32', { ...app('python', 'python.exe'), cls: 'ConsoleWindowClass' }, true],
  ['win32', { ...app('Explorer', 'explorer.exe'), cls: '#32770', title: 'Ausführen' }, true],
  ['win32', { ...app('Explorer', 'explorer.exe'), cls: '#32770', title: 'Kopieren' }, false],
  ['win32', { ...app('Task-Manager', 'Taskmgr.exe'), cls: '#32770', title: 'Neuen Task erstellen' }, true],
  ['win32', { ...app('Task-Manager', 'Taskmgr.exe'), cls: '#32770', title: 'Task-Manager' }, false],
  ['win32', { ...app('Task-Manager', 'Taskmgr.exe'), cls: 'TaskManagerWindow' }, false],
])('%s: %o is a terminal: %s', (platform, front, expected) =>
  expect(isTerminal(front, platform)).toBe(expected),
);

// On Windows, any key besides Insert and the paste modifiers counts as Shift, so "!" with Insert
// pastes but Ctrl with Insert doesn't. The Cyrillic letter stands for V on such a keyboard. An
// object with an uncallable toString must give false rather than throw.
test.each<[NodeJS.Platform, unknown, boolean]>([
  ['darwin', ['Cmd', 'V'], true],
  ['darwin', ['cmd', 'shift', 'v'], true],
  ['darwin', ['⌃', 'shift', 'v'], true],
  ['darwin', ['ctrl', 'v'], false],
  ['darwin', ['shift', 'insert'], false],
  ['darwin', 'cmd v', false],
  ['darwin', ['cmd', { toString: 1 }], false],
  ['win32', ['Ctrl', 'Shift', 'V'], true],
  ['win32', ['⇧', 'ins'], true],
  ['win32', ['Umschalt', 'Insert'], true],
  ['win32', ['!', 'insert'], true],
  ['win32', ['ctrl', 'м'], true],
  ['win32', ['ctrl', 'insert'], false],
  ['win32', ['⌘', 'c'], false],
  ['win32', ['shift', 'v'], false],
])('%s: %o pastes: %s', (platform, keys, expected) => expect(isPasteCombo(keys, platform)).toBe(expected));

// Order matters: only keys before the first shortcut modifier count as text. In r, m, cmd, v the
// first two are typed, while shift, cmd, v leaves just "shift", which is no single character. A
// lone space becomes empty when normalised and is counted as "space". The Windows key is no such
// modifier, so win with v counts as text.
test.each<[NodeJS.Platform, unknown, boolean]>([
  ['darwin', ['R'], true],
  ['darwin', ['shift', 'r'], true],
  ['darwin', ['alt', '7'], true],
  ['darwin', [' '], true],
  ['darwin', ['⇧', 'enter'], false],
  ['darwin', ['⌃', 'c'], false],
  ['darwin', ['r', 'm', 'cmd', 'v'], true],
  ['darwin', ['shift', 'cmd', 'v'], false],
  ['darwin', ['cmd', { toString: 1 }], false],
  ['win32', ['win', 'v'], true],
  ['win32', ['strg', 'c'], false],
  ['win32', ['c', 'strg'], true],
  ['win32', ['f5'], false],
])('%s: %o writes a character: %s', (platform, keys, expected) =>
  expect(typesText(keys, platform)).toBe(expected),
);
