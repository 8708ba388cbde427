import { type NativeImage, nativeImage } from 'electron';
import { resourcePath } from '../ipc/page-address';

/** The icon of windows; macOS takes the application's own. */
export function appIcon(platform: string = process.platform): NativeImage | undefined {
  if (platform === 'darwin') return undefined;
  const image = nativeImage.createFromPath(resourcePath('seasonal/standard-win.png'));
  return image.isEmpty() ? undefined : image;
}
