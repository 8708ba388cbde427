import { readSetupAction } from '@/lib/readers/setup';
import type { Message } from '@/lib/records/messages';
import { isSetupActionMessage } from '@/store/message-facts';
import { SetupActionCard } from './setup-action-card';

/** For the conversation: what a message of the guide shows in place of its text. */
export function setupBodyCard({ id, channel_id, author, meta }: Message) {
  const action = isSetupActionMessage(author.type, meta) && readSetupAction(meta);
  if (!action) return null;
  return { node: <SetupActionCard id={id} channelId={channel_id} action={action} />, withText: false };
}
