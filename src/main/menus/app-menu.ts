import { app, Menu } from 'electron';
import { voiceCallWindow } from '../window/call-window';
import { appMenuModel } from './menu-model';
import { menuOptions, toTemplate } from './native-menu';

export function installAppMenu(): void {
  const menu = Menu.buildFromTemplate(toTemplate(appMenuModel(menuOptions())));
  Menu.setApplicationMenu(menu);
  const update = () => enableCallItem(menu);
  update();
  app.on('browser-window-focus', update);
  app.on('browser-window-created', (_event, window) => {
    // Deferred, because during these events a new window isn't yet known as the call's, and a closed one still is.
    setImmediate(update);
    window.once('closed', () => setImmediate(update));
  });
}

export function enableCallItem(menu: Menu): void {
  const item = menu.getMenuItemById('call-window');
  if (item) item.enabled = voiceCallWindow() !== null;
}
