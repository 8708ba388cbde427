/*
 * Connects the main page to the settings, permissions and log of this device. `registerDeviceIPC`
 * needs the dependencies to be provided first; it then registers one handler per channel and
 * passes new log entries on to the page. Handlers that change a setting answer with the value that
 * the store returns, so the page can show what really applies. Folders are kept as one list, which
 * is read, changed and stored as a whole.
 */
import type { AuditEntry, DeviceSettingsView } from '@shared/bolm-bridge';
import { desktopCapturer, dialog, shell } from 'electron';
import { auditLogFile, clearAuditLog, getRecentEntries, onAuditEntry } from './audit-log';
import { currentOwner, isCurrentOwner } from './device/owner';
import * as device from './device-link';
import { guardPath } from './guards/guard-path';
import { getMacPermissions, openPrivacySettings, promptAccessibility } from './policy/mac-permissions';
import { getPermissions, setPermissions } from './policy/permissions';
import { resetRateLimit } from './policy/rate-limit';
import { asRefusal, forPerson } from './refusal';
import { screenUiReset } from './screen-ui';
import { dependencies } from './setup';
import { lang } from './texts';

/** Handles the main page's requests for this device's settings, permissions and log. */
export function registerDeviceIPC(): void {
  const { host } = dependencies();
  /** Waits for the person's id, since each person has their own settings. After a sign-in, this takes a moment. */
  const handle: typeof host.handle = (channel, answer) =>
    host.handle(channel, async (argument) => {
      if (!currentOwner()) await host.whenPersonKnown();
      return answer(argument);
    });
  handle('bolm:device-get', settingsView);
  handle('bolm:device-set-enabled', device.setDeviceEnabled);
  handle('bolm:device-set-name', device.setDeviceName);
  handle('bolm:device-set-level', (level) => {
    resetRateLimit();
    return setPermissions({ level }).level;
  });
  handle('bolm:device-set-work-when-locked', device.setWorkWhenLocked);
  handle('bolm:device-set-screen-ui', (on) => {
    const { screenUi } = setPermissions({ screenUi: on });
    // Goes by the stored value, not by the one the page sent.
    if (!screenUi) screenUiReset();
    return screenUi;
  });
  handle('bolm:device-read-path-add', addReadPath);
  handle('bolm:device-read-path-remove', (path) =>
    storeReadPaths(readPaths().filter((known) => known !== path)),
  );
  handle('bolm:device-mac-permissions', getMacPermissions);
  handle('bolm:device-grant', grant);
  // No tool on this computer uses calendars, contacts and the like.
  handle('bolm:device-access-get', () => []);
  // A missing count or 0 means 200 entries, and a larger one is capped: 5000 becomes 2000.
  handle('bolm:device-audit', async (count) =>
    (await getRecentEntries(Math.min(count || 200, 2000))).map(readable),
  );
  handle('bolm:device-audit-clear', clearAuditLog);
  handle('bolm:device-audit-reveal', () => shell.showItemInFolder(auditLogFile()));
  handle('bolm:device-resume', device.resumeDevice);
  onAuditEntry((entry) => {
    // An agent's work can outlast its person's sign-in. Without this check, the next person would
    // see the entry.
    if (isCurrentOwner(entry.userId)) host.sendTo('main', 'bolm:device-audit-entry', readable(entry));
  });
}

/**
 * Leaves the page a single `error`. If there is no text in the person's language, the entry keeps
 * the `error` it was logged with.
 */
function readable({ errorDe, errorEn, ...entry }: AuditEntry): AuditEntry {
  const error = lang() === 'en' ? errorEn : errorDe;
  return error ? { ...entry, error } : entry;
}

function settingsView(): DeviceSettingsView {
  const { level, maxActionsPerMinute, workWhenLocked, screenUi } = getPermissions();
  return {
    ...device.getDeviceState(),
    macPermissions: getMacPermissions(),
    level,
    maxActionsPerMinute,
    readAllowedPaths: readPaths(),
    workWhenLocked,
    screenUi,
  };
}

const readPaths = () => getPermissions().readAllowedPaths.map(String);
const storeReadPaths = (paths: string[]) =>
  setPermissions({ readAllowedPaths: paths }).readAllowedPaths.map(String);

/** Opens a folder dialog, because only the person may choose what agents can read. */
async function addReadPath(): Promise<string[]> {
  const window = dependencies().host.getBolmWindow();
  const options: Electron.OpenDialogOptions = { properties: ['openDirectory'] };
  const choice = await (window ? dialog.showOpenDialog(window, options) : dialog.showOpenDialog(options));
  const folder = choice.filePaths[0];
  // Cancelling isn't a failure: the page gets the unchanged list.
  if (choice.canceled || !folder) return readPaths();
  const real = realFolder(folder);
  // Adding a known folder again moves it to the end instead of listing it twice: `[a, b]` plus `a`
  // gives `[b, a]`.
  return storeReadPaths([...readPaths().filter((known) => known !== real), real]);
}

/**
 * Runs before anything is stored, so a folder that the guard refuses leaves the list as it was.
 * The page gets the reason as an error in the person's language.
 */
function realFolder(folder: string): string {
  try {
    return guardPath(folder).real;
  } catch (error) {
    throw new Error(forPerson(asRefusal(error)));
  }
}

async function grant(kind: 'accessibility' | 'screen') {
  if (kind === 'accessibility') {
    if (!promptAccessibility()) await openPrivacySettings(kind);
  } else {
    // macOS lists the application in its privacy settings only after an attempt to record the screen.
    const attempt = { types: ['screen' as const], thumbnailSize: { width: 1, height: 1 } };
    // Only the attempt matters, so its pictures are dropped and a failure is ignored.
    await desktopCapturer.getSources(attempt).catch(() => []);
    if (getMacPermissions().screen !== 'granted') await openPrivacySettings(kind);
  }
  // The device record includes these permissions, so it is refreshed after a possible change.
  device.refreshDevice();
  return getMacPermissions();
}
