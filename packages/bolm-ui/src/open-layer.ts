const DIALOGS = '[role=dialog],[role=alertdialog]';
const OTHERS = '[role=menu],[role=listbox],.bw-popover,.bw-dz-scrim';

/** Returns whether a dialog is open. The page's shortcuts must then not change anything behind it. */
export const isDialogOpen = (): boolean => document.querySelector(DIALOGS) !== null;

/** Returns whether a dialog, menu or list of suggestions is open. Escape is then meant for that. */
export const isLayerOpen = (): boolean => document.querySelector(`${DIALOGS},${OTHERS}`) !== null;

/** Returns the dialog, menu or other layer that contains the element. */
export const layerOf = (element: Element): Element | null => element.closest(`${DIALOGS},${OTHERS}`);
