import type { Channel } from '@/lib/records/messages';

/** What a conversation is called: a direct one by the other's name, where that is known. */
export function conversationTitle(
  { kind, name }: Pick<Channel, 'kind' | 'name'>,
  partnerName?: string | null,
): string {
  return kind === 'dm' ? partnerName?.trim() || name : `#${name}`;
}
