/** The Windows title bar: its buttons' colours and the menu behind its symbol. */
import { BrowserWindow, Menu, nativeTheme } from 'electron';
import { listen } from '../ipc/door';
import { enableCallItem } from './app-menu';
import { titleBarMenuModel } from './menu-model';
import { menuOptions, toTemplate } from './native-menu';

const TITLE_BAR_HEIGHT = 40;

type Colors = { color: string; symbolColor: string };

const LIGHT: Colors = { color: '#f1f2f5', symbolColor: '#1c1f26' };
const DARK: Colors = { color: '#0b0c0f', symbolColor: '#e6e8ec' };
const isColor = (value: string) => /^#[0-9a-f]{6}$/i.test(value);

// From the first report on, the page follows its own theme and the system's no longer counts.
let reported: Colors | undefined;

export function titleBarOverlay(): Colors & { height: number } {
  const { color, symbolColor } = reported ?? (nativeTheme.shouldUseDarkColors ? DARK : LIGHT);
  return { color, symbolColor, height: TITLE_BAR_HEIGHT };
}

function paint(window: BrowserWindow): void {
  try {
    if (!window.isDestroyed()) window.setTitleBarOverlay(titleBarOverlay());
  } catch {
    // The voice-call window has no overlay to paint.
  }
}

function popupTitleBarMenu(window: BrowserWindow, { x, y }: { x: number; y: number }): void {
  const menu = Menu.buildFromTemplate(toTemplate(titleBarMenuModel(menuOptions())));
  enableCallItem(menu);
  menu.popup({ window, x: Math.round(x), y: Math.round(y) });
}

export function registerTitleBar(platform: string = process.platform): void {
  if (platform !== 'win32') return;
  listen('bolm:titlebar-colors', ({ color, symbolColor }, event) => {
    if (!isColor(color) || !isColor(symbolColor)) return;
    reported = { color, symbolColor };
    const window = BrowserWindow.fromWebContents(event.sender);
    if (window) paint(window);
  });
  listen('bolm:titlebar-menu', ({ x, y }, event) => {
    const window = BrowserWindow.fromWebContents(event.sender);
    if (window) popupTitleBarMenu(window, { x: x || 0, y: y || TITLE_BAR_HEIGHT });
  });
  nativeTheme.on('updated', () => {
    if (!reported) BrowserWindow.getAllWindows().forEach(paint);
  });
}
