import { join } from 'node:path';
import { app } from 'electron';

/**
 * A run from the sources has a profile of its own. The single-instance lock hangs on the user-data folder and
 * the secure storage on the name, so sharing them would end this run while the installed application runs.
 * Loaded before every other module, since those find their files in this folder.
 */
export const DEV_PROFILE = !app.isPackaged && process.env.BOLM_DEV_SHARED_PROFILE !== '1';

if (DEV_PROFILE) {
  app.setName('zavi-bolm-dev');
  app.setPath('userData', join(app.getPath('appData'), 'zavi-bolm-dev'));
}
