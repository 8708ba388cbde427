import { join } from 'node:path';
import { app } from 'electron';

/**
 * Gives a run from the sources its own name, on which the secure storage depends, and its own user-data folder. With a
 * shared folder, which has a single-instance lock, it would end immediately while the installed application runs.
 * Import this before all other modules: they locate their files in this folder.
 */
export const DEV_PROFILE = !app.isPackaged && process.env.BOLM_DEV_SHARED_PROFILE !== '1';

if (DEV_PROFILE) {
  app.setName('zavi-bolm-dev');
  app.setPath('userData', join(app.getPath('appData'), 'zavi-bolm-dev'));
}
