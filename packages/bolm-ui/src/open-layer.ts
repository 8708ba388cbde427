const DIALOGS = '[role=dialog],[role=alertdialog]';
const OTHERS = '[role=menu],[role=listbox],.bw-popover,.bw-dz-scrim';

/** While a dialog lies above the page, the page's own keys must not change what is behind it. */
export const isDialogOpen = (): boolean => document.querySelector(DIALOGS) !== null;

/** Anything above the page, menus and lists of suggestions too: Escape is meant for that first. */
export const isLayerOpen = (): boolean => document.querySelector(`${DIALOGS},${OTHERS}`) !== null;

/** What lies above the page and holds that element. */
export const layerOf = (element: Element): Element | null => element.closest(`${DIALOGS},${OTHERS}`);
