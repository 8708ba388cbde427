import { isSetupActionMessage } from '@/store/message-facts';
import type { Message, SetupAction } from '@/store/records';
import { SetupActionCard } from './setup-action-card';

/** For the conversation: what a message of the guide shows in place of its text. */
export function setupBodyCard({ id, channel_id, author, meta }: Message) {
  if (!isSetupActionMessage(author.type, meta)) return null;
  const action = meta as unknown as SetupAction;
  return { node: <SetupActionCard id={id} channelId={channel_id} action={action} />, withText: false };
}
