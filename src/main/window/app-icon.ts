import { type NativeImage, nativeImage } from 'electron';
import { resourcePath } from '../ipc/page-address';

/** Returns the icon for windows. macOS uses the application's icon instead. */
export function appIcon(platform: string = process.platform): NativeImage | undefined {
  if (platform === 'darwin') return undefined;
  const image = nativeImage.createFromPath(resourcePath('seasonal/standard-win.png'));
  return image.isEmpty() ? undefined : image;
}
