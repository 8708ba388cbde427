import { app, type BrowserWindow, nativeImage } from 'electron';
import { resourcePath } from '../ipc/page-address';
import { type IconMotif, iconMotif } from './icon-motif';

const HOUR_MS = 60 * 60 * 1000;

/** Shows a seasonal icon while the application runs. The installed icon never changes. */
export function initSeasonalIcon(
  getWindow: () => BrowserWindow | null,
  platform: string = process.platform,
): void {
  const mac = platform === 'darwin';
  let applied: IconMotif | undefined;

  function apply() {
    const motif = iconMotif(new Date());
    if (motif === applied) return;
    const image = nativeImage.createFromPath(resourcePath(`seasonal/${motif}-${mac ? 'mac' : 'win'}.png`));
    // The image couldn't be read. The next attempt is in an hour.
    if (image.isEmpty()) return;
    try {
      if (mac) app.dock?.setIcon(image);
      else getWindow()?.setIcon(image);
      applied = motif;
    } catch (failure) {
      console.warn('[seasonal-icon]', failure);
    }
  }

  apply();
  setInterval(apply, HOUR_MS).unref();
}
