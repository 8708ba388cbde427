import { requireSafeFeed } from '@shared/update-feed';
import type { UpdateEvent, UpdateFeed, UpdateService } from './update-service';

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Loads the update library on demand, because it is large and not needed in the first seconds after the start. */
export async function electronUpdaterService(
  report: (event: UpdateEvent) => void,
  feed: UpdateFeed,
): Promise<UpdateService> {
  if (feed.url) requireSafeFeed(feed.url);
  const { autoUpdater } = (await import('electron-updater')).default;
  if (feed.url) autoUpdater.setFeedURL({ provider: 'generic', url: feed.url });
  else if (!feed.packaged) autoUpdater.forceDevUpdateConfig = true;
  autoUpdater.autoDownload = true;
  autoUpdater.autoInstallOnAppQuit = true;
  autoUpdater.allowDowngrade = false;
  autoUpdater.logger = {
    info: (line) => console.info('[Update]', line),
    warn: (line) => console.warn('[Update]', line),
    error: (line) => console.error('[Update]', line),
  };
  autoUpdater.on('checking-for-update', () => report({ type: 'checking' }));
  autoUpdater.on('update-not-available', ({ version }) => report({ type: 'none', version }));
  autoUpdater.on('update-available', ({ version }) => report({ type: 'available', version }));
  autoUpdater.on('download-progress', ({ percent, transferred, total }) =>
    report({ type: 'progress', percent, transferred, total }),
  );
  autoUpdater.on('update-downloaded', ({ version }) => report({ type: 'downloaded', version }));
  autoUpdater.on('error', (error) => report({ type: 'failed', message: messageOf(error) }));
  return {
    // The error event already reports a failed download. The promise is awaited only so that its rejection is handled.
    check: async () => {
      const found = await autoUpdater.checkForUpdates();
      if (found) await found.downloadPromise;
      else report({ type: 'unable' });
    },
    quitAndInstall: () => autoUpdater.quitAndInstall(false, true),
  };
}
