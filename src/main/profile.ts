import { join } from 'node:path';
import { app } from 'electron';

/**
 * Gives a run from the sources its own profile. With a shared one, it would end immediately while the installed
 * application runs, because the single-instance lock belongs to the user-data folder.
 * Import this before all other modules: they locate their files in this folder.
 */
export const DEV_PROFILE = !app.isPackaged && process.env.BOLM_DEV_SHARED_PROFILE !== '1';

if (DEV_PROFILE) {
  app.setName('zavi-bolm-dev');
  app.setPath('userData', join(app.getPath('appData'), 'zavi-bolm-dev'));
}
