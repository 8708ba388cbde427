import { type EventEmitter, once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { app, toldSystem } from './app';
import { type BrowserWindow, openWindows, windowEvents } from './browser-window';
import { shareChromium } from './chromium';
import { clipboard } from './clipboard';
import { openDialogs } from './dialog';
import { type Electron, hostEvent } from './face';
import { type Menu, type MenuItem, openMenus } from './menu';
import { Notification, shownNotifications } from './notification';
import { powerMonitor } from './power';
import { setStorageAvailable } from './safe-storage';
import { makeDisplay, screen } from './screen';
import { machine } from './settings';
import { opened } from './shell';
import { permissions, pressEverywhere, shared, turnToOther } from './system';
import { theme } from './theme';
import { type Tray, trays } from './tray';
import type { WebContents } from './web-contents';

interface MenuView {
  id: string;
  type: string;
  label: string;
  accelerator: string | null;
  enabled: boolean;
  checked: boolean;
  items?: MenuView[];
}

/** The labels, ids or positions that lead from the top of a menu to an item. */
type MenuPath = (string | number)[];

function findWindow(id?: number): BrowserWindow {
  const windows = openWindows();
  const found =
    id === undefined
      ? (windows.find((window) => window.isVisible()) ?? windows[0])
      : windows.find((window) => window.id === id);
  if (!found) throw new Error(id === undefined ? 'No window is open' : `No window has the id ${id}`);
  return found;
}

/** The time limit for a window to open. It is shorter than a test's own limit, so that the test reports the reason. */
const WINDOW_SECONDS = 110;

/** Waits until the application has opened a window and its page has loaded. */
async function awaitWindow(id?: number): Promise<BrowserWindow> {
  const signal = AbortSignal.timeout(WINDOW_SECONDS * 1000);
  const awaitEvent = (source: EventEmitter, event: string, failure: string) =>
    once(source, event, { signal }).catch(() => {
      throw new Error(`${failure} within ${WINDOW_SECONDS} seconds`);
    });
  while (openWindows().length === 0) {
    await awaitEvent(windowEvents, 'created', 'The application opened no window');
  }
  const window = findWindow(id);
  const { webContents } = window;
  // Reports immediately if Chromium is missing or doesn't start.
  await (webContents as unknown as WebContents).page;
  if (webContents.getURL() === '' || webContents.isLoading()) {
    await awaitEvent(webContents, 'did-stop-loading', `The page "${window.getTitle()}" didn't load`);
  }
  return window;
}

/** Returns a window's Playwright page. It can't be sent to other processes, which use `control.reach` instead. */
export const pageOf = async (id?: number) =>
  ((await awaitWindow(id)).webContents as unknown as WebContents).page;

const view = (menu: Menu): MenuView[] =>
  menu.items
    .filter((item) => item.visible)
    .map(({ id, type, label, accelerator, enabled, checked, submenu }) => ({
      id,
      type,
      label,
      accelerator,
      enabled,
      checked,
      ...(submenu ? { items: view(submenu) } : {}),
    }));

/** Chooses a menu item. Like a person, it can't choose hidden or disabled ones. */
function choose(menu: Menu | null | undefined, path: MenuPath): void {
  let items = menu?.items ?? [];
  let item: MenuItem | undefined;
  for (const step of path) {
    const seen = items.filter(({ visible }) => visible);
    item =
      typeof step === 'number' ? seen[step] : seen.find(({ label, id }) => label === step || id === step);
    if (!item) throw new Error(`The menu has no "${step}": ${seen.map(({ label }) => label).join(', ')}`);
    if (!item.enabled) throw new Error(`"${item.label}" can't be chosen now`);
    items = item.submenu?.items ?? [];
  }
  item?.click();
}

function firstTray(): Tray {
  if (!trays[0]) throw new Error('The application has no tray icon');
  return trays[0];
}

function findNotification(title?: string) {
  const found =
    title === undefined ? shownNotifications.at(-1) : shownNotifications.find((one) => one.title === title);
  if (!found) throw new Error('There is no such notification');
  return found;
}

/** Lets tests use windows, menus, dialogs and so on. Without a window's id, functions use the first visible window. */
export const control = {
  windows: () =>
    openWindows().map((window) => ({
      id: window.id,
      title: window.getTitle(),
      url: window.webContents.getURL(),
      bounds: window.getBounds(),
      visible: window.isVisible(),
      focused: window.isFocused(),
      // Reduces icons and menus to plain data that can be sent to another process.
      asked: JSON.parse(JSON.stringify(window.asked)) as Record<string, unknown>,
    })),
  /** Returns how another process can reach a window's page: the browser's address and the page's id. */
  async reach(id?: number) {
    const page = await pageOf(id);
    const session = await page.context().newCDPSession(page);
    const { targetInfo } = await session.send('Target.getTargetInfo');
    await session.detach();
    return { endpoint: await shareChromium(), target: targetInfo.targetId };
  },
  /** Saves a screenshot of a window and returns its absolute path. */
  async screenshot(path: string, id?: number): Promise<string> {
    writeFileSync(path, await (await pageOf(id)).screenshot());
    return resolve(path);
  },
  closeWindow: (id?: number) => findWindow(id).close(),
  focusWindow: (id?: number) => findWindow(id).focus(),
  /** Simulates a switch to another program. */
  blurWindow(id?: number): void {
    findWindow(id).blur();
    turnToOther();
  },
  minimizeWindow: (id?: number) => findWindow(id).minimize(),
  moveWindow: (bounds: Partial<Electron.Rectangle>, id?: number) => findWindow(id).setBounds(bounds),

  menu: () => (app.applicationMenu ? view(app.applicationMenu as unknown as Menu) : []),
  chooseInMenu: (...path: MenuPath) => choose(app.applicationMenu as unknown as Menu, path),
  /** The menu that was opened last, or null if none is open. */
  popup: () => (openMenus.length > 0 ? view(openMenus.at(-1) as Menu) : null),
  chooseInPopup(...path: MenuPath): void {
    const menu = openMenus.at(-1);
    choose(menu, path);
    menu?.closePopup();
  },
  closePopup: () => openMenus.at(-1)?.closePopup(),
  tray() {
    const tray = trays[0];
    return tray ? { toolTip: tray.toolTip, title: tray.title, menu: tray.menu ? view(tray.menu) : [] } : null;
  },
  openTrayMenu: () => firstTray().popUpContextMenu(),
  chooseInTray(...path: MenuPath): void {
    const tray = firstTray();
    const { menu } = tray;
    if (!menu || !openMenus.includes(menu)) tray.popUpContextMenu();
    menu?.closePopup();
    // The system reports the choice after closing the menu. It is lost if the application replaces the menu in between.
    if (tray.menu === menu) choose(menu, path);
  },
  pressTray: (button: 'click' | 'right-click' | 'double-click' = 'click') => firstTray().press(button),

  notifications: () => shownNotifications.map(({ title, body, silent }) => ({ title, body, silent })),
  pressNotification: (title?: string) => findNotification(title).press(),
  pressOldNotification: () => Notification.pressed(),
  closeNotification: (title?: string) => findNotification(title).close(),
  dialogs: () =>
    openDialogs.map(({ kind, options }) => ({
      kind,
      options: JSON.parse(JSON.stringify(options)) as Record<string, unknown>,
    })),
  /** Answers the oldest open dialog with a button's index or with paths. Without a choice, it cancels the dialog. */
  answerDialog(choice?: Parameters<(typeof openDialogs)[number]['answer']>[0]): void {
    if (!openDialogs[0]) throw new Error('No dialog is open');
    openDialogs[0].answer(choice);
  },

  /** Simulates `suspend`, `resume`, `lock-screen`, `unlock-screen`, `shutdown`, `on-battery` or `on-ac`. */
  power: (event: string) => powerMonitor.happen(event),
  idleFor(seconds: number): void {
    powerMonitor.idleSeconds = seconds;
  },
  setDisplays: (displays: Partial<Electron.Display>[]) =>
    screen.replace(displays.map((display, index) => makeDisplay({ id: index + 1, ...display }))),
  moveCursor: (point: Electron.Point) => screen.moveCursor(point),
  setColorScheme(scheme: 'light' | 'dark'): void {
    machine.colorScheme = scheme;
    theme.changed();
  },
  /** Changes the locale. For pages, this takes effect when the browser starts the next time. */
  setLocale(locale: string): void {
    machine.locale = locale;
  },
  setPermission<Name extends keyof typeof permissions>(name: Name, value: (typeof permissions)[Name]): void {
    permissions[name] = value;
  },
  setStorageAvailable,
  /** Presses a global shortcut, such as `{ key: 'k', control: true }`. */
  pressEverywhere: (input: Partial<Parameters<typeof pressEverywhere>[0]>) =>
    pressEverywhere({ key: '', code: '', shift: false, control: false, alt: false, meta: false, ...input }),

  /** Opens a link of the application's own protocol, as the current platform does. */
  openUrl(url: string): void {
    if (process.platform === 'darwin') app.emit('open-url', hostEvent({}), url);
    else app.emit('second-instance', hostEvent({}), [process.execPath, url], process.cwd(), {});
  },
  /** Simulates a click on the running application's icon in the dock. */
  activate: () => void app.emit('activate', hostEvent({}), openWindows().length > 0),
  quit: () => app.quit(),
  /** The addresses and files that the application has opened in other programs, oldest first. */
  opened: () => [...opened],
  shared: () => JSON.parse(JSON.stringify(shared)) as Record<string, unknown>[],
  told: () => ({
    protocols: [...toldSystem.protocols],
    loginItem: toldSystem.loginItem,
    userModelId: toldSystem.userModelId,
    badge: toldSystem.badge,
    dockBadge: toldSystem.dock.badge,
  }),
  readClipboard: () => clipboard.readText(),
  writeClipboard: (text: string) => clipboard.writeText(text),
};
