import type { NotifyRequest } from '@shared/bolm-bridge';
import type { NativeImage, NotificationConstructorOptions } from 'electron';
import type { Picture } from './picture-loader';

const MAX_BODY = 280;

export function notificationOptions(
  request: NotifyRequest,
  platform: string,
  picture: Picture<NativeImage> | null,
  /** The soft sound's file, or null where there is none. */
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
    // Without its soft sound a notification is silent: the loud default was not asked for.
    silent: request.sound === 'pling' ? !sound : request.silent === true,
    ...(sound && { sound }),
    // Windows reads a picture from its file; the others take it as it is.
    ...(picture && { icon: platform === 'win32' && picture.file ? picture.file : picture.image }),
  };
}
