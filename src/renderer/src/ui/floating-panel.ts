/** In a narrow window side panels lie over the work (`shell.css`). */
export const isPanelFloating = (): boolean => matchMedia('(max-width: 1080px)').matches;
