import type { Session } from 'electron';

type Permission = Parameters<NonNullable<Parameters<Session['setPermissionCheckHandler']>[0]>>[1];

/** Without these handlers the host grants every page camera, location and whatever else it asks for. */
export function grantOnly(session: Session, allowed: readonly Permission[]): void {
  session.setPermissionCheckHandler((_page, permission) => allowed.includes(permission));
  session.setPermissionRequestHandler((_page, permission, answer) =>
    answer((allowed as readonly string[]).includes(permission)),
  );
}
