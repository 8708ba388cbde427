import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import './texts';

/** Returns whether agents also answer messages that don't mention them. */
export const agentsAnswerIn = (channel: Channel): boolean =>
  channel.members.some(({ type }) => type === 'agent');

/** Returns the text of the empty composer, which says who will read the message. */
export function placeholderFor(channel: Channel, partner: Agent | undefined): string {
  if (partner) return translate('chat.placeholderDm', { name: partner.name });
  const { name } = channel;
  return agentsAnswerIn(channel)
    ? translate('chat.placeholderChannel', { name })
    : translate('chat.placeholderDm', { name: `#${name}` });
}
