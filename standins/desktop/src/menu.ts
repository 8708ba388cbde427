/*
 * Builds menus from Electron-style templates, keeps track of the open ones and runs their items'
 * actions. A template becomes a `Menu` of `MenuItem`s, recursively, with gaps filled in from the
 * role tables. Opened menus are kept in `openMenus` and announced through `menuEvents`, so other
 * code can follow them. A click goes through `MenuItem.click`, which updates the check marks and
 * then runs the template's handler or the role's action. Shortcuts that a window's page reports
 * are looked up in the application menu and take the same path.
 */
import { EventEmitter } from 'node:events';
import { app } from './app';
import { BrowserWindow, windowEvents } from './browser-window';
import { type Electron, hostEvent } from './face';
import { findShortcut, type KeyInput } from './shortcut-keys';

type Template = Electron.MenuItemConstructorOptions;
type Role = Lowercase<NonNullable<Template['role']>>;

/** Menus that are open, latest last. */
export const openMenus: Menu[] = [];
/** Emits `open` and `close` with the menu. */
export const menuEvents = new EventEmitter();

const edit =
  (name: 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'delete' | 'selectAll') =>
  (window: BrowserWindow | null) =>
    window?.webContents[name]();
/**
 * Makes an action that computes the new zoom level from the window's current one, so Zoom In takes
 * level 1 to 1.5. Without a window nothing happens.
 */
const zoom = (change: (level: number) => number) => (window: BrowserWindow | null) =>
  window?.webContents.setZoomLevel(change(window.webContents.getZoomLevel()));

/** The label, shortcut and action of menu items that only name a role. */
const roles: Partial<
  Record<Role, { label: string; keys?: string; act?: (window: BrowserWindow | null) => void }>
> = {
  about: { label: 'About', act: () => app.showAboutPanel() },
  quit: { label: 'Quit', keys: 'CmdOrCtrl+Q', act: () => app.quit() },
  close: { label: 'Close Window', keys: 'CmdOrCtrl+W', act: (window) => window?.close() },
  minimize: { label: 'Minimize', keys: 'CmdOrCtrl+M', act: (window) => window?.minimize() },
  zoom: { label: 'Zoom', act: (window) => window?.maximize() },
  reload: { label: 'Reload', keys: 'CmdOrCtrl+R', act: (window) => window?.reload() },
  forcereload: { label: 'Force Reload', keys: 'Shift+CmdOrCtrl+R', act: (window) => window?.reload() },
  toggledevtools: { label: 'Toggle Developer Tools' },
  togglefullscreen: {
    label: 'Toggle Full Screen',
    keys: 'F11',
    act: (window) => window?.setFullScreen(!window.isFullScreen()),
  },
  resetzoom: { label: 'Actual Size', keys: 'CmdOrCtrl+0', act: zoom(() => 0) },
  zoomin: { label: 'Zoom In', keys: 'CmdOrCtrl+Plus', act: zoom((level) => level + 0.5) },
  zoomout: { label: 'Zoom Out', keys: 'CmdOrCtrl+-', act: zoom((level) => level - 0.5) },
  hide: { label: 'Hide', keys: 'Command+H', act: () => app.hide() },
  unhide: { label: 'Show All', act: () => app.show() },
  hideothers: { label: 'Hide Others' },
  front: { label: 'Bring All to Front' },
  services: { label: 'Services' },
  undo: { label: 'Undo', act: edit('undo') },
  redo: { label: 'Redo', act: edit('redo') },
  cut: { label: 'Cut', act: edit('cut') },
  copy: { label: 'Copy', act: edit('copy') },
  paste: { label: 'Paste', act: edit('paste') },
  pasteandmatchstyle: { label: 'Paste and Match Style', act: edit('paste') },
  delete: { label: 'Delete', act: edit('delete') },
  selectall: { label: 'Select All', act: edit('selectAll') },
};

/**
 * Roles that stand for a whole submenu. Their items are built from templates with just a role, so
 * the labels come from `roles`; a name missing there would give an item without a label.
 */
const roleMenus: Partial<Record<Role, { label: string; items: Role[] }>> = {
  appmenu: { label: 'App', items: ['about', 'services', 'hide', 'hideothers', 'unhide', 'quit'] },
  filemenu: { label: 'File', items: ['close'] },
  editmenu: { label: 'Edit', items: ['undo', 'redo', 'cut', 'copy', 'paste', 'delete', 'selectall'] },
  viewmenu: { label: 'View', items: ['reload', 'resetzoom', 'zoomin', 'zoomout', 'togglefullscreen'] },
  windowmenu: { label: 'Window', items: ['minimize', 'zoom', 'close'] },
};

/** The page handles the shortcuts of these roles. If the menu did so too, one key press would undo two steps. */
const pageRoles = new Set<string | undefined>([...roleMenus.editmenu!.items, 'pasteandmatchstyle']);

export class MenuItem {
  readonly id: string;
  readonly type: NonNullable<Template['type']>;
  readonly role: Template['role'];
  readonly accelerator: string | null;
  readonly registerAccelerator: boolean;
  readonly submenu: Menu | undefined;
  readonly icon: Template['icon'];
  readonly toolTip: string;
  readonly sublabel: string;
  label: string;
  enabled: boolean;
  visible: boolean;
  checked: boolean;
  menu: Menu | undefined;
  readonly click: (event?: unknown, window?: unknown) => void;

  constructor(template: Template) {
    this.role = template.role;
    // The tables have lowercase keys, so `selectAll` and `selectall` find the same entry.
    // `this.role` keeps the spelling of the template.
    const role = template.role?.toLowerCase() as Role | undefined;
    const known = role && roles[role];
    const group = role && roleMenus[role];
    this.id = template.id ?? '';
    this.type = template.type ?? (template.submenu || group ? 'submenu' : 'normal');
    // The template wins over the role: `{ role: 'editMenu' }` gets the label Edit, but `{ role:
    // 'editMenu', label: 'Change' }` keeps Change.
    this.label = template.label ?? known?.label ?? group?.label ?? '';
    this.accelerator = (template.accelerator as string | undefined) ?? known?.keys ?? null;
    this.registerAccelerator = template.registerAccelerator ?? !pageRoles.has(role);
    this.enabled = template.enabled ?? true;
    this.visible = template.visible ?? true;
    this.checked = template.checked ?? false;
    this.icon = template.icon;
    this.toolTip = template.toolTip ?? '';
    this.sublabel = template.sublabel ?? '';
    const submenu = template.submenu ?? group?.items.map((role) => ({ role }) as Template);
    // A template array is built here, which constructs the nested items in turn. Anything else is
    // taken to be a finished menu and is kept as the same object.
    this.submenu = Array.isArray(submenu)
      ? Menu.buildFromTemplate(submenu)
      : (submenu as unknown as Menu | undefined);
    // The defaults only fill in undefined, so an explicit null window stays null and isn't
    // replaced by the focused one. The check mark changes first, so the template's handler already
    // sees the new `checked`. A handler in the template replaces the role's action.
    this.click = (event = hostEvent({}), window = BrowserWindow.getFocusedWindow()) => {
      if (this.type === 'checkbox') this.checked = !this.checked;
      if (this.type === 'radio') this.menu?.checkOnly(this);
      if (template.click)
        template.click(
          this as unknown as Electron.MenuItem,
          window as Electron.BaseWindow,
          event as Electron.KeyboardEvent,
        );
      else known?.act?.((window as BrowserWindow | null) ?? null);
    };
  }
}

export class Menu extends EventEmitter {
  items: MenuItem[] = [];
  #callback: (() => void) | undefined;
  /** The window over which the menu is open. */
  over: BrowserWindow | null = null;
  at: Electron.Point | null = null;

  static buildFromTemplate(template: (Template | Electron.MenuItem)[]): Menu {
    const menu = new Menu();
    for (const item of template) menu.append(item as Template);
    return menu;
  }
  static setApplicationMenu(menu: Electron.Menu | null): void {
    app.applicationMenu = menu;
  }
  static getApplicationMenu(): Electron.Menu | null {
    return app.applicationMenu;
  }
  static sendActionToFirstResponder(): void {}

  append(item: Template | MenuItem): void {
    this.insert(this.items.length, item);
  }
  insert(position: number, item: Template | MenuItem): void {
    const made = item instanceof MenuItem ? item : new MenuItem(item);
    made.menu = this;
    this.items.splice(position, 0, made);
  }
  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      // Searches depth first: an item's whole submenu comes before the item's next sibling, and
      // the first match wins.
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id);
      if (found) return found;
    }
    return null;
  }

  /** Checks a radio item and unchecks the others in its group, which ends at items of other types. */
  checkOnly(chosen: MenuItem): void {
    const at = this.items.indexOf(chosen);
    const isEnd = (item: MenuItem) => item.type !== 'radio';
    // With the types normal, radio, radio, separator and the second radio chosen, `at` is 2 and
    // the last end before it is at 0, so the group starts at 1 and stops before 3. With no end
    // before it, -1 + 1 gives 0; with none after it, the group runs to the last item.
    const start = this.items.slice(0, at).findLastIndex(isEnd) + 1;
    const end = this.items.findIndex((item, index) => index > at && isEnd(item));
    for (const item of this.items.slice(start, end < 0 ? undefined : end)) item.checked = item === chosen;
  }

  popup(options: Electron.PopupOptions = {}): void {
    this.#callback = options.callback;
    this.over = (options.window as unknown as BrowserWindow) ?? BrowserWindow.getFocusedWindow();
    this.at = options.x === undefined || options.y === undefined ? null : { x: options.x, y: options.y };
    openMenus.push(this);
    this.emit('menu-will-show', hostEvent({}));
    menuEvents.emit('open', this);
  }
  closePopup(): void {
    const at = openMenus.indexOf(this);
    // A menu that isn't open is left alone, so closing twice emits the events and calls the
    // callback once.
    if (at < 0) return;
    openMenus.splice(at, 1);
    this.emit('menu-will-close', hostEvent({}));
    menuEvents.emit('close', this);
    this.#callback?.();
  }
}

// Key presses that the page hasn't handled can trigger the application menu's shortcuts.
windowEvents.on('created', (window: BrowserWindow) => {
  const contents: EventEmitter = window.webContents;
  contents.on('shortcut', (input: KeyInput) => {
    // The menu is looked up at each key press, so a menu set later applies to existing windows
    // too. The click gets the window in which the key was pressed, whichever has the focus.
    const items = (app.applicationMenu as unknown as Menu | null)?.items ?? [];
    const item = findShortcut(items, input);
    item?.click(hostEvent({ triggeredByAccelerator: true }), window);
  });
});
