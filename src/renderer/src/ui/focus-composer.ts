/** Where the person writes into the open channel. */
export const composerField = () => document.querySelector<HTMLElement>('[data-tour=composer] textarea');

/** Puts the cursor there, once what is opened just now is drawn. */
export const focusComposer = () => requestAnimationFrame(() => composerField()?.focus());
