/*
 * Turns a right click into a native menu. The model decides which items appear, `template`
 * translates each into Electron's form, and the menu pops up over the window.
 */
import { type BrowserWindow, clipboard, Menu, type MenuItemConstructorOptions } from 'electron';
import { t } from '../texts/t';
import { type ContextItem, contextMenuModel } from './context-menu-model';

/** Shows a menu on right click, except where the page has its own menu and prevents the event. */
export function attachTextContextMenu(window: BrowserWindow, platform: string = process.platform): void {
  const page = window.webContents;
  const template = (item: ContextItem): MenuItemConstructorOptions => {
    switch (item.kind) {
      case 'separator':
        return { type: 'separator' };
      case 'role':
        return { role: item.role, label: t(`menu.${item.role}`), enabled: item.enabled };
      case 'look-up':
        return {
          label: t('menu.lookUp', { text: item.text }),
          // This looks up the page's current selection; `item.text` only fills the label.
          click: () => page.showDefinitionForSelection(),
        };
      case 'copy-link':
        return { label: t('menu.copyLink'), click: () => void clipboard.writeText(item.address) };
    }
  };
  page.on('context-menu', (_event, clicked) => {
    const items = contextMenuModel(clicked, platform === 'darwin');
    // The model can be empty, and then no menu is opened. Items are built anew for each click, so
    // their handlers belong to what was clicked.
    if (items.length) Menu.buildFromTemplate(items.map(template)).popup({ window });
  });
}
