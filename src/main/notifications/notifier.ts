import type { NotifyRequest, NotifyState } from '@shared/bolm-bridge';
import type { IslandNote } from 'computer-use/island';
import type { BrowserWindow, NativeImage, Notification, NotificationConstructorOptions } from 'electron';
import { notificationOptions } from './notification-options';
import type { LoadPicture } from './picture-loader';
import { ShownNotifications } from './shown-notifications';

type Shown = Pick<Notification, 'on' | 'show' | 'close'>;

/** Time for the person to answer when macOS asks whether this application may show notifications. */
const ANSWER_MS = 60_000;

export type NotifierHost = {
  platform: string;
  window: () => BrowserWindow | null;
  /** Returns true if the island shows the note itself. */
  island: (note: IslandNote) => boolean;
  supported: () => boolean;
  create: (options: NotificationConstructorOptions) => Shown;
  loadPicture: LoadPicture<NativeImage>;
  pling: () => string | null;
  bounceDock: () => void;
  reveal: () => void;
  openChannel: (request: NotifyRequest & { channelId: string }) => void;
  announceState: (state: NotifyState) => void;
};

export function createNotifier(host: NotifierHost) {
  const shown = new ShownNotifications<Shown>();
  /** The shown notifications by message id, so that deleting a message closes only its own notification. */
  const byMessage = new ShownNotifications<Shown>();
  /** Notifications whose picture is still loading. They are dropped if their conversation is read in the meantime. */
  const loading = new Set<{ names: (string | undefined)[] }>();
  let state: NotifyState = 'unknown';
  let askedAt: number | undefined;

  /** Creates an invisible notification, which makes macOS ask the person whether notifications are allowed. */
  function askSystem() {
    if (askedAt !== undefined || host.platform !== 'darwin' || !host.supported()) return;
    askedAt = Date.now();
    host.create({});
  }
  const isAnswered = () => host.platform !== 'darwin' || Date.now() - (askedAt ?? 0) > ANSWER_MS;

  function setState(next: NotifyState) {
    if (next === state) return;
    state = next;
    host.announceState(next);
  }

  function drawAttention(window: BrowserWindow) {
    if (window.isFocused()) return;
    if (host.platform === 'darwin') host.bounceDock();
    // A window that is hidden in the notification area has no taskbar button to flash.
    else if (host.platform === 'win32' && window.isVisible()) window.flashFrame(true);
  }

  return {
    state: () => state,
    /** Called after sign-in, so that the person can allow notifications before the first real one. */
    askSystem,
    /** Closes the notifications of these conversations and messages. Returns how many were closed. */
    clear(keys: readonly string[]): number {
      for (const next of loading) if (keys.some((key) => next.names.includes(key))) loading.delete(next);
      return shown.clear(keys) + byMessage.clear(keys);
    },
    clearAll(): void {
      loading.clear();
      shown.clearAll();
      byMessage.clearAll();
    },

    /** Shows a notification on the island or through the system. Resolves to false if neither shows it. */
    async notify(request: NotifyRequest): Promise<boolean> {
      const window = host.window();
      if (!window) return false;
      if (!request.probe && host.island(islandNote(request, window.isFocused()))) return true;
      if (!host.supported()) return false;
      const { key, channelId } = request;
      const messageId = request.messageId ?? undefined;
      const ticket = { names: [key, messageId] };
      loading.add(ticket);
      const picture = await host.loadPicture(request.image);
      if (!loading.delete(ticket) || window.isDestroyed()) return false;

      const notification = host.create(notificationOptions(request, host.platform, picture, host.pling));
      shown.remember(key, notification);
      if (messageId) byMessage.remember(messageId, notification);
      const forget = () => {
        shown.forget(key, notification);
        byMessage.forget(messageId, notification);
      };
      notification.on('click', () => {
        forget();
        if (channelId) host.openChannel({ ...request, channelId });
        else host.reveal();
      });
      notification.on('close', ({ reason }) => {
        // Windows moves a banner that timed out to its notification centre, where it can still be clicked.
        if (reason !== 'timedOut') forget();
      });
      notification.on('show', () => setState('ok'));
      notification.on('failed', () => {
        forget();
        setState(isAnswered() ? 'denied' : 'unknown');
      });
      notification.show();
      drawAttention(window);
      return true;
    },
  };
}

const islandNote = (request: NotifyRequest, appFocused: boolean): IslandNote => ({
  agentId: request.agentId ?? null,
  name: request.name ?? request.title ?? '',
  text: request.body ?? '',
  channelId: request.channelId ?? null,
  orgId: request.orgId ?? null,
  threadRootId: request.threadRootId ?? null,
  messageId: request.messageId ?? null,
  asks: request.asks ?? false,
  appFocused,
});
