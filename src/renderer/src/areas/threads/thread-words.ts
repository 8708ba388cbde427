/*
 * Turns threads, messages and conversations into the short texts that the rows show, and matches
 * search queries against these texts. Display and search share `messageSnippet`, so a deleted
 * message contributes its placeholder to both, not its content.
 */
import { plainTextOf } from '@/lib/plain-text';
import type { Agent } from '@/lib/records/agents';
import type { Message, ThreadItem } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { topicLabel } from '@/rules/labels';
import { isDeletedMessage } from '@/rules/message-rules';
import { type DateInput, formatDate, formatListTime } from '@/ui/dates';

/** Texts for threads and messages in the inbox. */

export const threadTimeLabel = (time: DateInput): string => formatListTime(time, Date.now(), formatDate);

type Place = ThreadItem['channel'];

/**
 * A channel gets a `#`, a direct conversation is named after its agent, and other kinds use their
 * plain name.
 */
export function threadPlace({ kind, name = '', members }: Place, agents: ReadonlyMap<string, Agent>): string {
  if (kind === 'channel') return `#${name}`;
  if (kind !== 'dm') return name;
  const agent = members?.find((member) => member.type === 'agent');
  // `||` also replaces an empty agent name, so an unknown or nameless agent leads to the
  // conversation's own name.
  return translate('threads.inDm', { name: agents.get(agent?.id ?? '')?.name || name });
}

export function messageSnippet(message: Message): string {
  if (isDeletedMessage(message)) return translate('threads.deleted');
  // Text wins over attachments. A message with files only gets a general text, and one with
  // neither gives an empty string.
  return plainTextOf(message) || (message.attachments?.length ? translate('threads.attachment') : '');
}

export const authorAndSnippet = (message: Message): string =>
  [message.author.name, messageSnippet(message)].filter(Boolean).join(': ');

export type PlaceOf = (channel: Place) => string;

const holds = (query: string, texts: (string | null | undefined)[]) =>
  texts.some((text) => text?.toLowerCase().includes(query));

/** `query` must be trimmed and in lower case. An empty one matches everything. */
export const messageMatches = (query: string, message: Message, place: string): boolean =>
  holds(query, [message.author.name, messageSnippet(message), place, topicLabel(message)]) || query === '';

export function threadMatches(
  query: string,
  { root, last_reply: last, channel }: ThreadItem,
  placeOf: PlaceOf,
) {
  // Author and snippet form one text, so a query can span both. Without a last reply this is
  // empty, and `holds` finds nothing in it.
  const reply = last && `${last.author.name ?? ''} ${messageSnippet(last)}`;
  return messageMatches(query, root, placeOf(channel)) || holds(query, [reply]);
}
