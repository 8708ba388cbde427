import { handle } from '../ipc/door';
import { pushIslandSettings } from './talk/island-feed';
import { getTalkSettings, readPatch } from './talk/settings';
import { centreOnce, storeSettings } from './talk/state';

export function initTalk(): void {
  centreOnce();
  handle('bolm:talk-get', getTalkSettings);
  handle('bolm:talk-set', (sent) => {
    storeSettings(readPatch(sent));
    pushIslandSettings();
    return getTalkSettings();
  });
  handle('bolm:talk-grant-keys', () => {});
  pushIslandSettings();
}

export async function catDodge(_x: number, _y: number): Promise<void> {}
