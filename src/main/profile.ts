import { join } from 'node:path';
import { app } from 'electron';

/**
 * Whether the application runs from the sources with its own name and user-data folder. In a shared folder, it would
 * end immediately while the installed application runs, because the folder has a single-instance lock.
 * Import this before all other modules: they locate their files in this folder.
 */
export const DEV_PROFILE = !app.isPackaged && process.env.BOLM_DEV_SHARED_PROFILE !== '1';

if (DEV_PROFILE) {
  app.setName('zavi-bolm-dev');
  app.setPath('userData', join(app.getPath('appData'), 'zavi-bolm-dev'));
}
