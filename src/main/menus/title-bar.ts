/** Lets pages set the colours of the Windows title bar and open the menu of its symbol. */
import { BrowserWindow, Menu } from 'electron';
import { listen } from '../ipc/door';
import { colorTitleBar, followSystemColors, TITLE_BAR_HEIGHT } from '../window/title-bar';
import { enableCallItem } from './app-menu';
import { titleBarMenuModel } from './menu-model';
import { menuOptions, toTemplate } from './native-menu';

export function registerTitleBar(platform: string = process.platform): void {
  // On other systems, neither listener is registered here.
  if (platform !== 'win32') return;
  followSystemColors();
  listen('bolm:titlebar-colors', (colors, event) => {
    // The window is found through the sender, so a page colours its own title bar. It is null if
    // the sender belongs to no window.
    const window = BrowserWindow.fromWebContents(event.sender);
    if (window) colorTitleBar(window, colors);
  });
  listen('bolm:titlebar-menu', ({ x, y }, event) => {
    const window = BrowserWindow.fromWebContents(event.sender);
    // `||` also replaces 0 and NaN, so a `y` of 0 opens the menu below the title bar instead of
    // over it.
    if (window) popupTitleBarMenu(window, { x: x || 0, y: y || TITLE_BAR_HEIGHT });
  });
}

function popupTitleBarMenu(window: BrowserWindow, { x, y }: { x: number; y: number }): void {
  // Built anew for each opening, so the call entry has to be updated before the menu pops up.
  const menu = Menu.buildFromTemplate(toTemplate(titleBarMenuModel(menuOptions())));
  enableCallItem(menu);
  // Coordinates from a page can be fractions, while the menu is placed at whole ones.
  menu.popup({ window, x: Math.round(x), y: Math.round(y) });
}
