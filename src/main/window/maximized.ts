import type { BrowserWindow } from 'electron';

/** Maximising a hidden window would show it, so it waits until the person brings the window up. */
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
