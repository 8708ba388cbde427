import { app, powerMonitor, session } from 'electron';
import { listen } from '../ipc/door';

/**
 * Writes the page's storage to disk at once, where drafts and unsent messages wait: Chromium itself takes up to a
 * minute. Windows says nothing but `session-end` when it shuts down.
 */
export function flushPageStorage(): void {
  const flush = () => {
    try {
      session.defaultSession.flushStorageData();
    } catch {}
  };
  app.on('before-quit', flush);
  powerMonitor.on('suspend', flush);
  app.on('browser-window-created', (_event, window) => {
    window.on('query-session-end', flush);
    window.on('session-end', flush);
  });
  listen('bolm:flush-storage', flush);
}
