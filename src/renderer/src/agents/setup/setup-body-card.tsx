import { readSetupAction } from '@/lib/readers/setup';
import type { Message } from '@/lib/records/messages';
import { isSetupActionMessage } from '@/store/message-facts';
import { SetupActionCard } from './setup-action-card';

/** Returns the card that a message of the guide shows instead of its text; null if the message has no action. */
export function setupBodyCard({ id, channel_id, author, meta }: Message) {
  const action = isSetupActionMessage(author.type, meta) && readSetupAction(meta);
  if (!action) return null;
  return { node: <SetupActionCard id={id} channelId={channel_id} action={action} />, withText: false };
}
