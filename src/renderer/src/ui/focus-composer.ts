/** Puts the cursor where the person writes, once what is opened just now is drawn. */
export const focusComposer = () =>
  requestAnimationFrame(() => document.querySelector<HTMLElement>('[data-tour=composer] textarea')?.focus());
