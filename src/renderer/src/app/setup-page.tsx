/*
 * Renders the setup checklist and hands it the new-channel dialog as a render function.
 */
import { SetupChecklistSection } from '@/agents/setup/setup-checklist';
import { NewChannelDialog } from '@/frame/new-channel-dialog';

export const SetupPage = () => (
  <SetupChecklistSection channelDialog={(onClose) => <NewChannelDialog onClose={onClose} />} />
);
