/** Returns the text field in which the person writes to the open channel. */
export const composerField = () => document.querySelector<HTMLElement>('[data-tour=composer] textarea');

/** Returns the text field of the conversation that contains the element. It may be a thread beside the open channel. */
export const composerFieldBeside = (element: Element) =>
  element.closest('.chat, .bd-station')?.querySelector<HTMLElement>('.composer textarea');

/** Focuses the composer in the next frame, because its channel may not have rendered yet. */
export const focusComposer = () => requestAnimationFrame(() => composerField()?.focus());
