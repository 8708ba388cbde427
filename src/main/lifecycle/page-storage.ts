import { app, powerMonitor, session } from 'electron';
import { listen } from '../ipc/door';

/**
 * Writes the page's storage, which holds drafts and unsent messages, to disk at quit, on suspend and on request:
 * Chromium itself may take a minute. When Windows shuts down, only the session events are emitted, not `before-quit`.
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
