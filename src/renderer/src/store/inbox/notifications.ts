import { notifyImageFor } from '@shared/agent-picture';
import { markdownToPlainText } from '@/lib/plain-text';
import { RecentIds } from '@/lib/recent-ids';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { markThreadReadInList } from '@/rules/thread-list';
import { contextKey } from '@/store/place/context';
import { isConversationVisible, visibilityInput } from '@/store/place/visibility';
import { isOwnMessage, isSetupActionMessage } from '../message-facts';
import { getBridge, getPlatformConfig, getState, setState } from '../state';
import { setBadgeCount } from './badge';
import { bumpContextUnread } from './context-unread';
import { keptUnread } from './kept-unread';
import {
  getNotifyPrefs,
  getNotifySound,
  notifyAllowed,
  notifyCategory,
  notifySoundFor,
} from './notify-prefs';
import {
  type NotifyPayload,
  notifyBody,
  notifyBodyTexts,
  notifyHead,
  notifyHeadTexts,
  notifyTitle,
} from './notify-words';
import { clearNotifications, noteNotification, notifyKey } from './shown-notifications';
import { changeThreadList } from './thread-changes';

/**
 * Whether the service has confirmed that it reports which messages need a notification. Until then, the page decides
 * itself.
 */
let subscribed = false;

export function noteNotifySubscription(): void {
  subscribed = true;
}
export function clearNotifySubscription(): void {
  subscribed = false;
}

/** The ids of messages for which a notification was already considered, by the page itself or through the service. */
const handled = new RecentIds(500);

function showDesktopNotification(payload: NotifyPayload): void {
  const bridge = getBridge();
  if (!bridge || !handled.add(payload.message_id)) return;
  const state = getState();
  const { author, channel_id: channelId, thread_root_id: threadRootId = null, org_id: orgId } = payload;
  if (isConversationVisible(visibilityInput(state), { orgId, channelId, threadRootId })) return;
  const { focused, agents, orgs } = state;
  const agent = agents.find(({ id }) => id === author.id);
  const byAgent = Boolean(author.image || agent);
  const kind = notifyCategory(payload.reason, byAgent);
  if (!notifyAllowed(getNotifyPrefs(), { kind, focused, now: new Date() })) return;
  const name = author.name || agent?.name || translate('notify.someone');
  const { title, subtitle } = notifyTitle({
    author: name,
    head: notifyHead(payload.reason, name, Boolean(payload.mail_draft), notifyHeadTexts()),
    channel: payload.channel,
    multi: orgs.length > 0,
    orgName: payload.org_name,
    personalLabel: translate('org.personal'),
  });
  const key = notifyKey(channelId, threadRootId);
  noteNotification(key, contextKey(orgId));
  bridge
    .notify({
      title,
      ...(subtitle && { subtitle }),
      body: notifyBody(payload, notifyBodyTexts()),
      channelId,
      orgId,
      threadRootId,
      messageId: payload.message_id,
      key,
      ...notifySoundFor(getNotifySound(), { focused, mac: getPlatformConfig()?.platform === 'darwin' }),
      image: notifyImageFor(author, agents) ?? undefined,
      agentId: kind === 'humans' ? null : author.id,
      name,
      asks: kind === 'questions',
    })
    .catch(() => {});
}

/** Notifies the person of direct messages and mentions, unless the service decides which messages need this. */
export function maybeNotify(message: Message): void {
  const { profile, channels, orgs, contextOrgId } = getState();
  const { author, meta } = message;
  if (subscribed || isOwnMessage(message) || author.type === 'system') return;
  if (isSetupActionMessage(author.type, meta)) return;
  const channel = channels.find((entry) => entry.id === message.channel_id);
  const me = profile?.user.id;
  if (!channel || !me) return;
  const direct = channel.kind === 'dm' && channel.members.some((member) => member.type === 'user');
  if (!direct && !message.mentions?.includes(me)) return;
  const org = orgs.find((entry) => entry.id === contextOrgId) ?? profile.current_org;
  showDesktopNotification({
    reason: direct ? 'dm' : 'mention',
    message_id: message.id,
    channel_id: channel.id,
    thread_root_id: message.thread_root_id || null,
    org_id: contextOrgId ?? '',
    org_name: contextOrgId ? org?.name : null,
    channel,
    author: { id: author.id, name: author.name ?? '' },
    text: markdownToPlainText(message.content),
    attachments: message.attachments?.length ?? 0,
    mail_draft: (meta?.mail_draft as NotifyPayload['mail_draft']) ?? null,
  });
}

/** Handles the event that a message needs a notification. It may belong to any of the person's contexts. */
export function handleNotifyMessage(payload: NotifyPayload): void {
  if (!payload.message_id || !payload.channel_id) return;
  setBadgeCount(payload.badge);
  if ((payload.org_id || null) !== getState().contextOrgId && !handled.has(payload.message_id)) {
    setState(({ contextUnread }) => ({ contextUnread: bumpContextUnread(contextUnread, payload) }));
  }
  showDesktopNotification(payload);
}

export interface ClearedConversation {
  channel_id?: string;
  thread_root_id?: string | null;
  badge?: number;
}

/** Handles the event that the person read a conversation, here or on another device. */
export function handleNotifyClear({
  channel_id: channelId,
  thread_root_id: rootId,
  badge,
}: ClearedConversation) {
  if (!channelId) return;
  clearNotifications([notifyKey(channelId, rootId)]);
  keptUnread.release(channelId, rootId ?? undefined);
  if (rootId) changeThreadList((list) => markThreadReadInList(list, rootId));
  setBadgeCount(badge);
}

/** Removes those of the `shown` notifications whose conversation was read on another device during a disconnect. */
export function clearReadNotifications(shown: readonly string[]): void {
  const { channels, threadList } = getState();
  const isRead = (place: { unread_count: number }) => place.unread_count === 0;
  const read = new Set([
    ...channels.filter(isRead).map(({ id }) => notifyKey(id)),
    ...threadList.items.filter(isRead).map(({ channel, root }) => notifyKey(channel.id, root.id)),
  ]);
  clearNotifications(shown.filter((key) => read.has(key)));
}

// Clicks

export interface OpenRequest {
  channelId: string;
  /** Empty or null is the personal context. If it is undefined, the current context is kept. */
  orgId?: string | null;
  threadRootId?: string | null;
  messageId?: string | null;
}

export type OpenStep =
  | { kind: 'switch'; orgId: string | null }
  | { kind: 'message'; channelId: string; messageId: string; threadRootId: string | null }
  | { kind: 'channel'; channelId: string };

/** Returns the steps that lead to the message or channel of a notification. */
export function openRequestSteps(request: OpenRequest, contextOrgId: string | null): OpenStep[] {
  const { channelId, orgId, messageId } = request;
  const elsewhere = orgId !== undefined && (orgId || null) !== contextOrgId;
  return [
    ...(elsewhere ? [{ kind: 'switch' as const, orgId: orgId || null }] : []),
    messageId
      ? { kind: 'message', channelId, messageId, threadRootId: request.threadRootId || null }
      : { kind: 'channel', channelId },
  ];
}
