/*
 * Builds the menu bar once and from then on changes a single entry in it, the one for the call's
 * window. That entry is brought up to date at installation, when a window gets the focus and after
 * one is created or closed.
 */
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
    // Deferred, because `voiceCallWindow` still returns its old value while a window is created or closed.
    setImmediate(update);
    window.once('closed', () => setImmediate(update));
  });
}

/**
 * The model creates this entry disabled, so a freshly built menu needs this call before it is
 * shown.
 */
export function enableCallItem(menu: Menu): void {
  const item = menu.getMenuItemById('call-window');
  if (item) item.enabled = voiceCallWindow() !== null;
}
