/*
 * Turns the menu model into templates for Electron and gathers the options from which the model is
 * built. `toTemplate` and `itemTemplate` call each other to descend into submenus. An entry with
 * an action gets a click handler that leads to `runMenuAction`.
 */
import { app, type MenuItemConstructorOptions } from 'electron';
import { lang } from '../texts/t';
import { updatesEnabled } from '../updates/updater';
import { getBolmWindow } from '../window/current';
import type { MenuItem, MenuNode, MenuOptions } from './menu-model';
import { runMenuAction } from './run-menu-action';

/**
 * A function instead of a constant, so each menu is built with the values that apply at that
 * moment.
 */
export const menuOptions = (platform: string = process.platform): MenuOptions => ({
  mac: platform === 'darwin',
  lang: lang(),
  dev: !app.isPackaged,
  updates: updatesEnabled(),
});

export const toTemplate = (model: readonly MenuNode[]): MenuItemConstructorOptions[] =>
  model.map((node) => (node === 'separator' ? { type: 'separator' } : itemTemplate(node)));

function itemTemplate(node: MenuItem): MenuItemConstructorOptions {
  const { label, id, role, accel, press, action, sub, hidden, enabled } = node;
  // Spreading a falsy value adds nothing, so unset fields are absent and Electron's defaults
  // apply. `registerAccelerator: false` shows a `press` key without claiming it, which leaves it
  // to the page.
  return {
    ...(label && { label }),
    ...(id && { id }),
    ...(role && { role }),
    ...(accel && { accelerator: accel }),
    ...(press && { registerAccelerator: false }),
    ...(hidden && { visible: false, acceleratorWorksWhenHidden: true }),
    ...(enabled === false && { enabled }),
    ...(sub && { submenu: toTemplate(sub) }),
    ...(action && {
      click(_item, focused, event) {
        // macOS registers every accelerator that it shows. In the main window, the page has already handled this key.
        if (press && event.triggeredByAccelerator && focused && focused === getBolmWindow()) return;
        // A `press` entry gets here through a click, or through its key while the main window
        // isn't the focused one.
        runMenuAction(action, node, focused);
      },
    }),
  };
}
