/** Returns the text field in which the person writes to the open channel. */
export const composerField = () => document.querySelector<HTMLElement>('[data-tour=composer] textarea');

/** Focuses the composer in the next frame, because its channel may not have rendered yet. */
export const focusComposer = () => requestAnimationFrame(() => composerField()?.focus());
