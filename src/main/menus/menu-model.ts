/** The application's menus as plain data; `native-menu.ts` turns them into real ones. */
import { APP_DISPLAY_NAME } from '../app-name';
import { type MenuLang, menuText } from './menu-text';

/**
 * These names are handed to Electron unchanged, so they must be roles that it knows. Electron then
 * carries out the command itself, without `runMenuAction`.
 */
type MenuRole =
  | 'close'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'pasteAndMatchStyle'
  | 'selectAll'
  | 'togglefullscreen'
  | 'minimize'
  | 'zoom'
  | 'front'
  | 'about'
  | 'hide'
  | 'hideOthers'
  | 'quit';

/**
 * Each of these has a case in `runMenuAction`. Its switch has no default, so a new action without
 * a case would silently do nothing. 'install-update' and 'open' occur in neither menu below and
 * are for other callers.
 */
export type MenuAction =
  | 'settings'
  | 'new-agent'
  | 'org-switch'
  | 'search'
  | 'jump'
  | 'dictate'
  | 'updates'
  | 'install-update'
  | 'back'
  | 'forward'
  | 'font-up'
  | 'font-up-alt'
  | 'font-down'
  | 'font-reset'
  | 'reload'
  | 'dev-tools'
  | 'tour'
  | 'close'
  | 'open'
  | 'main-window'
  | 'call-window'
  | 'help'
  | 'privacy'
  | 'diagnostics'
  | 'quit';

/**
 * In the menus below, an entry has exactly one of `sub`, `role` and `action`, which decides
 * whether it opens a submenu, is left to Electron or runs code of the application.
 */
export type MenuItem = {
  label?: string;
  sub?: MenuNode[];
  role?: MenuRole;
  accel?: string;
  /** The page handles this key itself. The menu only shows it, and a click sends the key press to the page. */
  press?: boolean;
  action?: MenuAction;
  /**
   * Lets `enableCallItem` find the entry in the finished menu.
   */
  id?: 'call-window';
  /**
   * Only `false` has an effect; a missing value leaves the entry enabled.
   */
  enabled?: boolean;
  /** Not shown, although its accelerator works. */
  hidden?: boolean;
};
export type MenuNode = MenuItem | 'separator';

export type MenuOptions = { mac: boolean; lang: MenuLang; dev: boolean; updates: boolean };

/**
 * Returns a list to be spread into a menu, so an unmet condition leaves no gap. The nodes are
 * created in either case, because arguments are evaluated before the call.
 */
const only = (condition: boolean, ...nodes: MenuNode[]): MenuNode[] => (condition ? nodes : []);

/** Returns the menus File, Edit, View, Window and Help, which exist on every platform. */
function bodyMenus({ mac, lang, dev }: MenuOptions): MenuItem[] {
  const text = menuText(lang);
  // `pageKey` repeats the accelerators of the `press` entries for callers without an entry, so a
  // key changed here must be changed there too.
  const file: MenuNode[] = [
    { label: text.newAgent, action: 'new-agent', press: true, accel: 'CmdOrCtrl+Shift+N' },
    'separator',
    { label: text.orgSwitch, action: 'org-switch', press: true, accel: mac ? 'Cmd+Ctrl+O' : 'Ctrl+Alt+O' },
    'separator',
    // On other systems, the role would add Ctrl+W, and on Linux closing the window quits the application.
    mac ? { label: text.close, role: 'close', accel: 'Cmd+W' } : { label: text.close, action: 'close' },
  ];
  // The entries with a role act on the focused page, whereas search, jump and dictate are always
  // directed at the main window's page.
  const edit: MenuNode[] = [
    { label: text.undo, role: 'undo', accel: 'CmdOrCtrl+Z' },
    { label: text.redo, role: 'redo', accel: mac ? 'Shift+Cmd+Z' : 'Ctrl+Y' },
    'separator',
    { label: text.cut, role: 'cut', accel: 'CmdOrCtrl+X' },
    { label: text.copy, role: 'copy', accel: 'CmdOrCtrl+C' },
    { label: text.paste, role: 'paste', accel: 'CmdOrCtrl+V' },
    { label: text.pastePlain, role: 'pasteAndMatchStyle', accel: 'CmdOrCtrl+Shift+Alt+V' },
    { label: text.selectAll, role: 'selectAll', accel: 'CmdOrCtrl+A' },
    'separator',
    { label: text.search, action: 'search', press: true, accel: 'CmdOrCtrl+F' },
    { label: text.jump, action: 'jump', press: true, accel: 'CmdOrCtrl+K' },
    'separator',
    { label: text.dictate, action: 'dictate', press: true, accel: 'CmdOrCtrl+Shift+D' },
  ];
  // Plus and `=` both enlarge the font, since on many keyboards plus is typed with Shift on the
  // `=` key; hiding the second entry keeps the label from appearing twice. In the installed
  // application on Windows, the visible list ends with the font reset, because Reload is hidden
  // and the fullscreen entry exists on a Mac only.
  const view: MenuNode[] = [
    { label: text.back, action: 'back', accel: mac ? 'Cmd+[' : 'Alt+Left' },
    { label: text.forward, action: 'forward', accel: mac ? 'Cmd+]' : 'Alt+Right' },
    'separator',
    { label: text.bigger, action: 'font-up', accel: 'CmdOrCtrl+Plus' },
    { label: text.bigger, action: 'font-up-alt', accel: 'CmdOrCtrl+=', hidden: true },
    { label: text.smaller, action: 'font-down', accel: 'CmdOrCtrl+-' },
    { label: text.actual, action: 'font-reset', accel: 'CmdOrCtrl+0' },
    // Without developer items, the separator would have nothing visible below it.
    ...only(dev, 'separator'),
    // Hidden in the installed application, where the key still helps if a page hangs.
    { label: text.reload, action: 'reload', accel: 'CmdOrCtrl+R', hidden: !dev },
    ...only(
      dev,
      { label: text.devTools, action: 'dev-tools', accel: mac ? 'Alt+Cmd+I' : 'Ctrl+Shift+I' },
      { label: text.tour, action: 'tour' },
    ),
    ...only(mac, 'separator', {
      label: text.fullscreen,
      role: 'togglefullscreen',
      accel: 'Ctrl+Cmd+F',
    }),
  ];
  // The call entry starts disabled, as there may be no call, and `enableCallItem` switches it on
  // while the call's window exists.
  const window: MenuNode[] = [
    { label: text.minimize, role: 'minimize', accel: 'CmdOrCtrl+M' },
    ...only(mac, { label: text.zoom, role: 'zoom' }),
    'separator',
    { label: text.main, action: 'main-window', accel: 'Alt+CmdOrCtrl+1' },
    {
      label: text.call,
      action: 'call-window',
      accel: 'Alt+CmdOrCtrl+2',
      id: 'call-window',
      enabled: false,
    },
    ...only(mac, 'separator', { label: text.front, role: 'front' }),
  ];
  const help: MenuNode[] = [
    { label: text.helpBolm, action: 'help' },
    'separator',
    { label: text.diagnostics, action: 'diagnostics' },
    'separator',
    { label: text.privacy, action: 'privacy' },
  ];
  // The order matters beyond the display: outside macOS, `appMenuModel` takes the first menu as
  // File and the last as Help to add entries to them.
  return [
    { label: mac ? text.file : text.fileWin, sub: file },
    { label: text.edit, sub: edit },
    { label: mac ? text.view : text.viewWin, sub: view },
    { label: text.window, sub: window },
    { label: text.help, sub: help },
  ];
}

/** Returns the menu bar. */
export function appMenuModel(options: MenuOptions): MenuNode[] {
  const { mac, lang, updates } = options;
  const text = menuText(lang);
  const body = bodyMenus(options);
  // Goes into the application menu on a Mac and to the end of Help elsewhere.
  const updatesItem: MenuItem = { label: text.updates, action: 'updates' };
  if (mac) {
    // macOS treats the first menu of the bar as the application's own, so this one must stay in
    // front. Settings and Quit live here, which is why File doesn't get them on a Mac.
    const application: MenuNode[] = [
      { label: text.about, role: 'about' },
      ...only(updates, updatesItem),
      'separator',
      { label: text.settings, action: 'settings', press: true, accel: 'Cmd+,' },
      'separator',
      { label: text.hide, role: 'hide', accel: 'Cmd+H' },
      { label: text.hideOthers, role: 'hideOthers', accel: 'Alt+Cmd+H' },
      'separator',
      { label: text.quit, role: 'quit', accel: 'Cmd+Q' },
    ];
    return [{ label: APP_DISPLAY_NAME, sub: application }, ...body];
  }
  // Without an application menu, Settings and Quit move to the end of File.
  const [file, ...others] = body;
  // `pop` also removes Help from `others`, so this must happen before `others` is spread below, or
  // Help would appear twice. `others` is a new array, so `body` stays as it is.
  const help = others.pop();
  return [
    { ...file, sub: [...(file?.sub ?? []), 'separator', settingsWin(lang), 'separator', quitItem(lang)] },
    ...others,
    { ...help, sub: [...(help?.sub ?? []), ...only(updates, 'separator', updatesItem)] },
  ];
}

/** Returns the menu of the symbol in the Windows title bar. */
export function titleBarMenuModel(options: MenuOptions): MenuNode[] {
  const { lang, updates } = options;
  // The five menus become submenus of one popup, so Settings and Quit can stand beside them
  // instead of inside File. `mac: false` fixes the Windows labels and keys, whatever the options
  // say.
  return [
    ...bodyMenus({ ...options, mac: false }),
    'separator',
    settingsWin(lang),
    ...only(updates, { label: menuText(lang).updates, action: 'updates' }),
    'separator',
    quitItem(lang),
  ];
}

/**
 * Used outside macOS only, hence the plain `Ctrl`. As a `const` below its users, it must not be
 * needed while the module is still loading.
 */
const settingsWin = (lang: MenuLang): MenuItem => ({
  label: menuText(lang).settingsWin,
  action: 'settings',
  press: true,
  accel: 'Ctrl+,',
});

/**
 * Has an action instead of the role that the Mac menu uses, so a click reaches `app.quit` through
 * `runMenuAction`.
 */
const quitItem = (lang: MenuLang): MenuItem => ({
  label: menuText(lang).quit,
  action: 'quit',
  accel: 'Ctrl+Q',
});
