/** Returns whether the window is so narrow that side panels cover the main area (see `shell.css`). */
export const isPanelFloating = (): boolean => matchMedia('(max-width: 1080px)').matches;
