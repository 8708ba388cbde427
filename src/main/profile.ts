import { join } from 'node:path';
import { app } from 'electron';

/**
 * Gives a run from the sources its own user-data folder and its own name, to which the secure storage belongs. The
 * folder has a single-instance lock: if it were shared, this run would end while the installed application runs.
 * Import this before all other modules: they locate their files in this folder.
 */
export const DEV_PROFILE = !app.isPackaged && process.env.BOLM_DEV_SHARED_PROFILE !== '1';

if (DEV_PROFILE) {
  app.setName('zavi-bolm-dev');
  app.setPath('userData', join(app.getPath('appData'), 'zavi-bolm-dev'));
}
