import { forgetAuditLog } from 'computer-use/audit-log';
import { setDeviceEnabled } from 'computer-use/device-link';
import { forgetPermissions } from 'computer-use/policy/permissions';
import { forgetDownloads } from '../files/downloads';
import { forgetAllOf } from '../integrations/mcp/link';
import { forgetLinkOf } from '../integrations/one-password/setup';
import { handle } from '../ipc/door';
import { forgetPictures } from '../notifications/register';
import { getPerson } from '../session/session';

/** Deletes the person's data on this computer after their account was deleted. The page clears its own storage. */
export function registerAccountDeleted(): void {
  handle('bolm:account-deleted', async () => {
    const person = getPerson();
    setDeviceEnabled(false);
    forgetPermissions();
    forgetDownloads();
    forgetAllOf(person);
    forgetLinkOf(person);
    await Promise.allSettled([forgetAuditLog(), forgetPictures()]);
  });
}
