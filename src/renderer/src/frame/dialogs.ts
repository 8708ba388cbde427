/** While a dialog is open, shortcuts must not change the page behind it. */
export const isDialogOpen = (): boolean =>
  document.querySelector('[role=dialog],[role=alertdialog]') !== null;
