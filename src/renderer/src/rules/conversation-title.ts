import type { Channel } from '@/lib/records/messages';

/** Returns the title of a conversation. A direct one is named after the other participant, if that name is known. */
export function conversationTitle(
  { kind, name }: Pick<Channel, 'kind' | 'name'>,
  partnerName?: string | null,
): string {
  return kind === 'dm' ? partnerName?.trim() || name : `#${name}`;
}
