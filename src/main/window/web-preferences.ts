import { join } from 'node:path';
import { app, type WebPreferences } from 'electron';
import { DIST_DIR } from './page-address';

/** For every page that gets the bridge: the main window and the voice-call window. */
export const bolmWebPreferences = (): WebPreferences => ({
  preload: join(DIST_DIR, 'bridges/main.cjs'),
  contextIsolation: true,
  nodeIntegration: false,
  sandbox: true,
  // Only embedded views carry a preview's sign-in cookie; a frame inside another site's page doesn't.
  webviewTag: true,
  devTools: !app.isPackaged,
});
