/*
 * Remembers for each user id which version of the tour was seen and when, so that the page can
 * decide whether to show it.
 */
import { app } from 'electron';
import { z } from 'zod';
import { handle } from '../ipc/door';
import { settingsFile } from '../settings/settings-file';

const tour = settingsFile('tour', {
  seen: z.record(z.string(), z.object({ at: z.number(), version: z.number() })).catch({}),
});

const tourForced = (): boolean => !app.isPackaged && process.env.BOLM_TOUR === '1';

export function registerTourIPC(): void {
  handle('bolm:tour-get', () => ({ seen: tour.get('seen'), forced: tourForced() }));
  handle('bolm:tour-seen', ({ userId, version }) => {
    // The id becomes a key in the settings file, so its characters and length are limited.
    if (!/^[A-Za-z0-9_-]{1,80}$/.test(userId)) return false;
    tour.set('seen', { ...tour.get('seen'), [userId]: { at: Date.now(), version } });
    return true;
  });
}
