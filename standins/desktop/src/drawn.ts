/*
 * Draws each menu or dialog that opens as HTML inside a window's page, then feeds the person's
 * choice back into the same menu item or dialog object. Playwright sends drawMenu and drawDialog
 * to the page as source text, so they can use nothing but their argument and the page's globals.
 * Menus are therefore flattened to plain rows first, and only an index or plain data comes back.
 */
import type { Page } from 'playwright-core';
import { type BrowserWindow, openWindows } from './browser-window';
import { dialogEvents, type OpenDialog } from './dialog';
import { type Menu, type MenuItem, menuEvents } from './menu';
import type { WebContents } from './web-contents';

interface Row {
  label: string;
  keys: string;
  enabled: boolean;
  line: boolean;
  /**
   * The submenu depth. Each level moves the label 14 pixels to the right, so depth 2 gives 10 + 28
   * = 38 pixels.
   */
  inset: number;
}

/** Shows menus and dialogs inside the page, so that a person can use them. Tests use the control object instead. */
export function drawForPeople(): void {
  menuEvents.on('open', (menu: Menu) => void showMenu(menu));
  dialogEvents.on('open', (dialog: OpenDialog) => void showDialog(dialog));
}

/**
 * Gives undefined without a window. The callers then skip drawing and end the menu or dialog as if
 * nothing had been chosen.
 */
const pageIn = (window: BrowserWindow | null | undefined): Promise<Page> | undefined =>
  (window?.webContents as unknown as WebContents | undefined)?.page;
const topWindow = () => openWindows().findLast((window) => window.isVisible());

/**
 * Lists submenu items directly below their parent, so that one index identifies any item. A
 * visible "File" with "Open" and "Quit" gives three rows with the insets 0, 1 and 1. The parent's
 * row is disabled, since it only serves as a heading.
 */
function flatten(menu: Menu, inset = 0): { item: MenuItem; row: Row }[] {
  return menu.items
    .filter((item) => item.visible)
    .flatMap((item) => [
      {
        item,
        row: {
          label: `${item.checked ? '✓ ' : ''}${item.label}`,
          keys: item.accelerator ?? '',
          enabled: item.enabled && !item.submenu,
          line: item.type === 'separator',
          inset,
        },
      },
      ...(item.submenu ? flatten(item.submenu, inset + 1) : []),
    ]);
}

async function showMenu(menu: Menu): Promise<void> {
  const page = await pageIn(menu.over ?? topWindow());
  const rows = flatten(menu);
  const chosen = await page
    ?.evaluate(drawMenu, { rows: rows.map(({ row }) => row), at: menu.at })
    .catch(() => -1);
  // The page received only copies, so its index is looked up in the rows that still hold the real
  // items. A page that goes away while the menu is shown counts as -1.
  if (chosen !== undefined && chosen >= 0) rows[chosen]?.item.click();
  menu.closePopup();
}

async function showDialog(dialog: OpenDialog): Promise<void> {
  const { options, kind } = dialog;
  const text = (name: string) => (typeof options[name] === 'string' ? options[name] : '');
  const isPicker = kind === 'open' || kind === 'save';
  // The second button of a picker cancels it. Error boxes have no buttons of their own and get
  // "OK".
  const buttons = isPicker ? ['OK', '×'] : ((options.buttons as string[] | undefined) ?? ['OK']);
  const page = await pageIn(topWindow());
  const result = await page
    ?.evaluate(drawDialog, {
      title: text('message') || text('title'),
      detail: text('detail') || text('content'),
      path: isPicker ? text('defaultPath') : null,
      buttons,
    })
    .catch(() => undefined);
  // The dialog may have been answered elsewhere in the meantime, for example through its abort
  // signal. The answer then has no effect.
  if (!result || (isPicker && result.button !== 0)) dialog.answer();
  else dialog.answer(isPicker ? result.path : result.button);
}

/** Runs in the page. Resolves with the index of the chosen row, or -1. */
function drawMenu({ rows, at }: { rows: Row[]; at: { x: number; y: number } | null }): Promise<number> {
  const host = document.createElement('div');
  host.style.cssText =
    'position:fixed;inset:0;z-index:2147483647;font:13px system-ui;color-scheme:light dark';
  const list = document.createElement('div');
  const box =
    'position:absolute;min-width:180px;padding:4px;border-radius:8px;background:Canvas;color:CanvasText';
  list.style.cssText = `${box};border:1px solid GrayText;box-shadow:0 4px 16px #0004`;
  // The shadow root keeps the page's style rules from matching the menu's elements.
  host.attachShadow({ mode: 'closed' }).append(list);
  return new Promise((done) => {
    const end = (index: number) => {
      host.remove();
      done(index);
    };
    host.addEventListener('mousedown', () => end(-1));
    // A mousedown comes before its click. If it reached the host, the menu would be removed before
    // the row's click could arrive.
    list.addEventListener('mousedown', (event) => event.stopPropagation());
    for (const [index, row] of rows.entries()) {
      const entry = document.createElement(row.line ? 'hr' : 'button');
      if (!row.line) {
        const look =
          'display:flex;gap:24px;justify-content:space-between;width:100%;border:0;background:none;font:inherit';
        entry.style.cssText = `${look};padding:5px 10px;padding-left:${10 + row.inset * 14}px`;
        entry.append(row.label, Object.assign(document.createElement('small'), { textContent: row.keys }));
        (entry as HTMLButtonElement).disabled = !row.enabled;
        entry.addEventListener('click', () => end(index));
      }
      list.append(entry);
    }
    // The list must be in the document before it is measured, because a detached element has no
    // size.
    document.documentElement.append(host);
    const { width, height } = list.getBoundingClientRect();
    // Keeps the list inside the window: at 700 in a window 800 wide, a list 200 wide moves to 600.
    // If it is wider than the window, its left edge stays visible.
    list.style.left = `${Math.max(0, Math.min(at?.x ?? 40, innerWidth - width))}px`;
    list.style.top = `${Math.max(0, Math.min(at?.y ?? 40, innerHeight - height))}px`;
  });
}

/** Runs in the page. Resolves with the clicked button, or undefined if the dialog was closed without one. */
function drawDialog(view: { title: string; detail: string; path: string | null; buttons: string[] }) {
  const dialog = document.createElement('dialog');
  dialog.style.cssText = 'font:14px system-ui;max-width:420px;border:1px solid GrayText;border-radius:10px';
  const paragraph = (text: string) => Object.assign(document.createElement('p'), { textContent: text });
  // Exists for every dialog because the buttons read its value, but only pickers show it.
  const field = Object.assign(document.createElement('input'), { value: view.path ?? '', size: 40 });
  dialog.append(paragraph(view.title), paragraph(view.detail), ...(view.path === null ? [] : [field]));
  return new Promise<{ button: number; path: string } | undefined>((done) => {
    for (const [button, label] of view.buttons.entries()) {
      const element = Object.assign(document.createElement('button'), { textContent: label });
      element.addEventListener('click', () => {
        // A promise keeps its first result, so the close event that follows can't replace this one
        // with undefined.
        done({ button, path: field.value });
        dialog.close();
      });
      dialog.append(element);
    }
    dialog.addEventListener('close', () => {
      done(undefined);
      dialog.remove();
    });
    // A dialog must be in the document before showModal, which throws otherwise.
    document.documentElement.append(dialog);
    dialog.showModal();
  });
}
