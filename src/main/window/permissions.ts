import { type PagePermission, windowKinds } from '@shared/ipc/window-kinds';
import type { Session, WebContents } from 'electron';
import { kindOf } from '../ipc/windows';

interface Details {
  mediaType?: string;
  mediaTypes?: readonly string[];
}

/** What the host calls "media" is camera and microphone alike; a second question may come without its details. */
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
 * Pages get what their kind of window names, all others nothing. Without these handlers the host grants every page
 * camera, location and whatever else it asks for. A session has one of each: they are set here and nowhere else.
 * `also` says what else a session's pages may do.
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
