import { app, powerMonitor, session } from 'electron';

/** Writes the page's storage to disk at once, so that its last place survives a quit, an update and sleep. */
export function flushPageStorage(): void {
  const flush = () => {
    try {
      session.defaultSession.flushStorageData();
    } catch {}
  };
  app.on('before-quit', flush);
  powerMonitor.on('suspend', flush);
}
