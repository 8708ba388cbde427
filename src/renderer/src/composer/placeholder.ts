import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import './texts';

/** Whether somebody answers who wasn't asked by name. */
export const agentsAnswerIn = (channel: Channel): boolean =>
  channel.members.some(({ type }) => type === 'agent');

/** What an empty composer says of who reads it. */
export function placeholderFor(channel: Channel, partner: Agent | undefined): string {
  if (partner) return translate('chat.placeholderDm', { name: partner.name });
  const { name } = channel;
  return agentsAnswerIn(channel)
    ? translate('chat.placeholderChannel', { name })
    : translate('chat.placeholderDm', { name: `#${name}` });
}
