import type { NotifyRequest } from '@shared/bolm-bridge';
import type { NativeImage, NotificationConstructorOptions } from 'electron';
import type { Picture } from './picture-loader';

const MAX_BODY = 280;

export function notificationOptions(
  request: NotifyRequest,
  platform: string,
  picture: Picture<NativeImage> | null,
  /** Returns the file name of the soft sound, or null if it can't be played here. */
  pling: () => string | null,
): NotificationConstructorOptions {
  const title = request.title || 'Zavi Bolm';
  const subtitle = request.subtitle ?? '';
  const mac = platform === 'darwin';
  const sound = request.sound === 'pling' ? pling() : null;
  return {
    title: mac || !subtitle ? title : `${title} · ${subtitle}`,
    ...(mac && subtitle && { subtitle }),
    body: (request.body ?? '').slice(0, MAX_BODY),
    // If the soft sound isn't available, the notification is silent: the default sound would be too loud.
    silent: request.sound === 'pling' ? !sound : request.silent === true,
    ...(sound && { sound }),
    // Windows reads the picture from a file, other systems take the image itself.
    ...(picture && { icon: platform === 'win32' && picture.file ? picture.file : picture.image }),
  };
}
