/** While a dialog is open, shortcuts must not change the page behind it. */
export const isDialogOpen = (): boolean =>
  document.querySelector('[role=dialog],[role=alertdialog]') !== null;

/** For a menu whose entry opened a dialog: the focus stays there and doesn't return to the menu's button. */
export const keepDialogFocus = (event: Event): void => {
  if (isDialogOpen()) event.preventDefault();
};
