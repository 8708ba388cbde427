const FIELD = ':is(input, textarea):not(:disabled)';

/** The element to focus: a field with `data-autofocus`, else the first field, else anything with `data-autofocus`. */
const ORDER = [
  `${FIELD}[data-autofocus]`,
  `:is(.bw-dialog-body, .ar-dialog-body) ${FIELD}`,
  '[data-autofocus]:not(:disabled)',
];

/** Focuses the element with which people begin in a dialog. Returns false if there is none. */
export const focusFirstField = (dialog: Element): boolean =>
  ORDER.flatMap((selector) => [...dialog.querySelectorAll<HTMLElement>(selector)]).some((element) => {
    element.focus();
    // Hidden elements, such as the file input behind a button, can't take the focus.
    return document.activeElement === element;
  });
