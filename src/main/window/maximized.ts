import type { BrowserWindow } from 'electron';

/** Hidden windows that are maximised once they are shown. Maximising them earlier would show them. */
const waiting = new WeakSet<BrowserWindow>();

export const isMaximized = (window: BrowserWindow): boolean => window.isMaximized() || waiting.has(window);

export function maximize(window: BrowserWindow): void {
  if (window.isVisible()) window.maximize();
  else waiting.add(window);
}

export function unmaximize(window: BrowserWindow): void {
  if (!waiting.delete(window) && window.isMaximized()) window.unmaximize();
}

export function show(window: BrowserWindow): void {
  if (waiting.delete(window)) window.maximize();
  window.show();
}
