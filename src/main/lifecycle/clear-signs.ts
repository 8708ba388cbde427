import { clearIsland } from 'computer-use/island';
import { app, session } from 'electron';
import { closePreviews } from '../files/preview';
import { clearNotifications } from '../notifications/register';
import { getAuthToken } from '../session/session';
import { clearTrayAgents } from '../tray/tray';
import { clearTalk } from '../voice/talk';
import { forgetPreviewSignIns } from '../window/embedded-views';

/** After sign-out, removes everything outside the main window that shows who was signed in or what they have read. */
export function clearSignsOfPerson(): void {
  if (getAuthToken()) return;
  app.setBadgeCount(0);
  clearTrayAgents();
  clearIsland();
  clearNotifications();
  closePreviews();
  session.defaultSession.clearCache().catch(() => {});
  forgetPreviewSignIns();
  clearTalk();
}
