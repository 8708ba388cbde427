import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';

/** The service's description of a message that needs a notification. */
export interface NotifyPayload {
  reason: 'dm' | 'mention' | 'reply' | 'thread' | 'decision' | (string & {});
  message_id: string;
  channel_id: string;
  thread_root_id?: string | null;
  /** Empty or null is the personal context. */
  org_id?: string | null;
  org_name?: string | null;
  channel?: Pick<Channel, 'kind' | 'name'> | null;
  /** Only agents have an image. */
  author: { id: string | null; name: string; image?: string | null };
  /** Plain text. */
  text?: string | null;
  attachments?: number;
  /** The message is a mail draft that waits for approval. */
  mail_draft?: { to?: string[] | null; subject?: string | null } | null;
  badge?: number;
}

interface NotifyHeadTexts {
  dm: string;
  mention: string;
  reply: string;
  thread: string;
  question: string;
  approval: string;
}

interface NotifyBodyTexts {
  draft: string;
  noSubject: string;
  attachment: string;
  attachments: string;
  wrote: string;
}

export const notifyHeadTexts = (): NotifyHeadTexts => ({
  dm: translate('notify.head.dm'),
  mention: translate('notify.head.mention'),
  reply: translate('notify.head.reply'),
  thread: translate('notify.head.thread'),
  question: translate('notify.head.question'),
  approval: translate('notify.head.approval'),
});

export const notifyBodyTexts = (): NotifyBodyTexts => ({
  draft: translate('notify.draft'),
  noSubject: translate('notify.noSubject'),
  attachment: translate('notify.attachment'),
  attachments: translate('notify.attachments'),
  wrote: translate('notify.wrote'),
});

/** Replaces all placeholders in one pass, so that braces and dollar signs in the values have no effect. */
const filled = (text: string, values: Record<string, string>) =>
  text.replace(/\{(\w+)\}/g, (mark, name) => values[name] ?? mark);

export function notifyHead(
  reason: string,
  name: string,
  hasMailDraft: boolean,
  texts: NotifyHeadTexts,
): string {
  const key = reason === 'decision' ? (hasMailDraft ? 'approval' : 'question') : reason;
  return Object.hasOwn(texts, key) ? filled(texts[key as keyof NotifyHeadTexts], { name }) : name;
}

export function notifyBody(payload: NotifyPayload, texts: NotifyBodyTexts): string {
  const { mail_draft: draft, attachments = 0 } = payload;
  if (draft) {
    return filled(texts.draft, {
      to: (draft.to ?? []).join(', '),
      subject: draft.subject || texts.noSubject,
    });
  }
  const text = payload.text?.trim();
  if (text) return text;
  if (attachments > 0) {
    return attachments === 1 ? texts.attachment : filled(texts.attachments, { n: String(attachments) });
  }
  return texts.wrote;
}

interface NotifyTitleParts {
  author: string;
  head: string;
  channel?: Pick<Channel, 'kind' | 'name'> | null;
  /** Whether the person has more than one context. If so, the title names the message's context. */
  multi: boolean;
  orgName?: string | null;
  personalLabel: string;
}

export function notifyTitle({ author, head, channel, multi, orgName, personalLabel }: NotifyTitleParts) {
  const name = head || author;
  const context = orgName?.trim() || personalLabel;
  return {
    title: multi ? `${name} [${context}]` : name,
    subtitle: channel?.kind === 'channel' && channel.name ? `#${channel.name}` : null,
  };
}
