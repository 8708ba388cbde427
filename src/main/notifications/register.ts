/*
 * Connects the notifier to Electron and to the pages. `registerNotifications` builds the host from
 * the real window, island, picture loader, sound and dock, then opens the channels through which
 * requests arrive. State changes go the other way, to `main` through `sendTo`. The created
 * notifier is kept in a variable of the module, so `clearNotifications` does nothing until
 * registration has run.
 */
import { existsSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { islandNote } from 'computer-use/island';
import { app, Notification, nativeImage, net, shell } from 'electron';
import { handle } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { getAuthToken, onAuthChanged } from '../session/session';
import { getBolmWindow } from '../window/current';
import { revealBolmWindow } from '../window/main-window';
import { openInMain } from '../window/open-in-main';
import { createNotifier } from './notifier';
import { createPictureLoader } from './picture-loader';

const SOFT_SOUND = 'bolm-pling.wav';

/** Returns the name of the soft sound. macOS finds it only in the packaged application. */
function findPling(): string | null {
  if (process.platform !== 'darwin' || !app.isPackaged) return null;
  return existsSync(join(process.resourcesPath, SOFT_SOUND)) ? SOFT_SOUND : null;
}

/**
 * A platform without an entry has no page to open, and 'bolm:notify-settings' then does nothing.
 */
const SETTINGS_PAGE: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'x-apple.systempreferences:com.apple.Notifications-Settings.extension',
  win32: 'ms-settings:notifications',
};

/**
 * `userData` is read at each call and not at import, so the path follows an earlier `app.setPath`.
 */
const picturesFolder = () => join(app.getPath('userData'), 'notify-avatars');
/**
 * With `force`, a missing folder is not an error. The picture loader creates the folder again
 * before its next write.
 */
export const forgetPictures = (): Promise<void> => rm(picturesFolder(), { recursive: true, force: true });

let notifier: ReturnType<typeof createNotifier> | undefined;

export function registerNotifications(): void {
  // Undefined means not looked for yet, and null means looked for and not available. The
  // difference lets `findPling` run only once.
  let pling: string | null | undefined;
  const notifications = createNotifier({
    platform: process.platform,
    window: getBolmWindow,
    island: islandNote,
    supported: () => Notification.isSupported(),
    create: (options) => new Notification(options),
    loadPicture: createPictureLoader({
      folder: picturesFolder(),
      fetch: (address, options) => net.fetch(address, options),
      decode(bytes) {
        const image = nativeImage.createFromBuffer(bytes);
        // Electron returns an empty image for bytes it can't decode. As null, it makes the loader
        // refuse the picture before writing it to disk.
        return image.isEmpty() ? null : image;
      },
    }),
    pling() {
      if (pling === undefined) pling = findPling();
      return pling;
    },
    bounceDock: () => void app.dock?.bounce('informational'),
    reveal: () => void revealBolmWindow(),
    openChannel: ({ channelId, orgId, threadRootId, messageId }) =>
      void openInMain('bolm:open-channel', channelId, orgId, {
        threadRootId: threadRootId ?? null,
        messageId: messageId ?? null,
      }),
    announceState: (state) => sendTo('main', 'bolm:notify-state', state),
  });
  notifier = notifications;
  // Runs once now, for a person who is already signed in, and again whenever the sign-in changes.
  // Repeating it is harmless, because `askSystem` ignores further calls once it has asked.
  const askOnceSignedIn = () => void (getAuthToken() && notifications.askSystem());
  askOnceSignedIn();
  onAuthChanged(askOnceSignedIn);
  // A click on a notification from before a restart only shows the window, because its conversation is no longer known.
  // Deferred, because such a click may have started the application, which has no window yet.
  if (process.platform === 'win32') Notification.handleActivation(() => setImmediate(revealBolmWindow));
  handle('bolm:notify', (request) => notifications.notify(request));
  handle('bolm:notify-clear', ({ keys }) => notifications.clear(keys));
  handle('bolm:notify-state', () => notifications.state());
  handle('bolm:notify-settings', async () => {
    const page = SETTINGS_PAGE[process.platform];
    if (page) await shell.openExternal(page);
  });
}

/** Closes all notifications, so that the next person doesn't see them. */
export function clearNotifications(): void {
  notifier?.clearAll();
}
