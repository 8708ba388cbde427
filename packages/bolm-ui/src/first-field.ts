const FIELD = ':is(input, textarea):not(:disabled)';

/** From the field that is marked, by way of the first, to whatever else is marked. */
const ORDER = [
  `${FIELD}[data-autofocus]`,
  `:is(.bw-dialog-body, .ar-dialog-body) ${FIELD}`,
  '[data-autofocus]:not(:disabled)',
];

/** Puts the cursor where someone begins in a dialog; false when there is no such place. */
export const focusFirstField = (dialog: Element): boolean =>
  ORDER.flatMap((selector) => [...dialog.querySelectorAll<HTMLElement>(selector)]).some((element) => {
    element.focus();
    // What is hidden, such as the field behind a file's button, takes no focus.
    return document.activeElement === element;
  });
