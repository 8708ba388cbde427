import { type PagePermission, windowKinds } from '@shared/ipc/window-kinds';
import type { Session, WebContents } from 'electron';
import { kindOf } from '../ipc/windows';

interface Details {
  mediaType?: string;
  mediaTypes?: readonly string[];
}

/**
 * Returns the requested permission, or null for the camera. Electron calls both camera and microphone "media", and may
 * leave out the details, which then means the microphone.
 */
function wanted(permission: string, { mediaType, mediaTypes = [] }: Details): string | null {
  if (permission !== 'media') return permission;
  return mediaType === 'video' || mediaTypes.includes('video') ? null : 'microphone';
}

const grants = (page: WebContents | null, permission: string, details: Details): boolean => {
  const kind = page && kindOf(page);
  const allowed: readonly PagePermission[] = kind ? windowKinds[kind].permissions : [];
  return (allowed as readonly (string | null)[]).includes(wanted(permission, details));
};

/**
 * Grants pages only the permissions of their kind of window, plus those that `also` allows. Without these handlers,
 * Electron would grant every page everything, such as camera and location. Don't set them elsewhere: a session has only
 * one of each.
 */
export function guardPermissions(
  session: Session,
  also: (page: WebContents | null, permission: string) => boolean = () => false,
): void {
  session.setPermissionCheckHandler(
    (page, permission, _origin, details) => grants(page, permission, details) || also(page, permission),
  );
  session.setPermissionRequestHandler((page, permission, answer, details) =>
    answer(grants(page, permission, details as Details) || also(page, permission)),
  );
}
