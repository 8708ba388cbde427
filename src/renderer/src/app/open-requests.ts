import { noteStoppedWriting } from '@/lib/writing';
import { openChannelIfKnown } from '@/store/conversations/channels';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import { type OpenRequest, type OpenStep, openRequestSteps } from '@/store/inbox/notifications';
import { leaveColumnForm } from '@/store/place/column-form';
import { requestComposerFocus } from '@/store/place/focus';
import { whenWorkspaceReady } from '@/store/session/deferred';
import { switchContext } from '@/store/session/orgs';
import { getState } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';

async function take(step: OpenStep): Promise<void> {
  if (step.kind === 'switch') await switchContext(step.orgId);
  else if (step.kind === 'channel') openChannelIfKnown(step.channelId);
  else {
    // Before the jump, which may take a while if it has to load messages.
    if (!step.threadRootId) requestComposerFocus(step.channelId, null);
    await jumpToMessage(step);
  }
}

/** Opens the conversation of a notification or of an agent in the tray. Switches the organisation if needed. */
export function followOpenRequest(request: OpenRequest): void {
  noteStoppedWriting();
  whenWorkspaceReady(() =>
    leaveSettings(() => {
      const steps = openRequestSteps(request, getState().contextOrgId);
      const follow = async () => {
        for (const step of steps) await take(step);
      };
      if (steps.some(({ kind }) => kind === 'switch')) leaveColumnForm(follow);
      else void follow();
    }),
  );
}
