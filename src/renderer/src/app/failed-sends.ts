/*
 * Watches the pending messages in the store and reports those that fail out of sight. On each
 * store change, `hear` collects the ids of new failures in `unreported` and sets a timer for
 * `reportFailures`. If the window isn't focused or the workspace is loading or switching, the ids
 * stay there and the next store change tries again. Otherwise each message that is still failed
 * and not visible gets a toast, whose button leads to its conversation.
 */
import { showToast } from 'bolm-ui/toast';
import { useEffect } from 'react';
import { translate } from '@/lib/texts/translate';
import { openThreadById } from '@/store/conversations/threads';
import { isConversationVisible, visibilityInput } from '@/store/place/visibility';
import { removeIfStored } from '@/store/sending/sending';
import { getState, subscribeStore } from '@/store/state';
import type { PendingSend } from '@/store/types';
import { leaveSettings } from '@/ui/leave-settings';
import { followOpenRequest } from './open-requests';
import './texts';

const QUOTE_MAX = 80;

function quote({ content, attachments = [] }: PendingSend): string {
  const text = content || attachments.map(({ name }) => name).join(', ');
  // The cut may fall inside a word, so the last word is dropped together with the space before it.
  // A single word of 100 characters has no space and is simply cut at 80.
  return text.length > QUOTE_MAX ? `${text.slice(0, QUOTE_MAX).replace(/\s+\S*$/, '')} …` : text;
}

function show({ channelId, threadRootId, orgId }: PendingSend): void {
  // Only a thread of the current organisation is opened directly. For another organisation the
  // request carries the channel but not the thread.
  if (threadRootId && orgId === getState().contextOrgId) {
    leaveSettings(() => void openThreadById(channelId, threadRootId));
  } else followOpenRequest({ channelId, orgId });
}

const isVisible = ({ orgId, channelId, threadRootId }: PendingSend): boolean =>
  isConversationVisible(visibilityInput(getState()), { orgId, channelId, threadRootId });

function showNotice(entry: PendingSend): void {
  showToast({
    tone: 'error',
    title: translate('send.failed'),
    description: quote(entry),
    action: { label: translate('send.failedShow'), onClick: () => show(entry) },
  });
}

/** Shows a notice for a failed message if its conversation isn't visible, once the person is back at the window. */
export function useFailedSends(): void {
  useEffect(() => {
    let known: PendingSend[] = [];
    let unreported: string[] = [];
    let timer: ReturnType<typeof setTimeout> | undefined;
    const reportFailures = async () => {
      const { focused, loading, switchingTo } = getState();
      if (!focused || loading || switchingTo !== null) return;
      // Emptied before the wait below, so that failures heard meanwhile are kept for the next
      // round.
      const failedIds = unreported;
      unreported = [];
      const unseen = () =>
        getState().pending.filter(
          (entry) => entry.failed && failedIds.includes(entry.tempId) && !isVisible(entry),
        );
      // `unseen` reads the state again after this wait, because messages may have been removed or
      // their conversation opened by then.
      await Promise.all(unseen().map(removeIfStored));
      unseen().forEach(showNotice);
    };
    const hear = () => {
      const { pending } = getState();
      // Comparing with the previous list queues a failure once. A message that is sent again and
      // fails again counts as new.
      const hadFailed = (tempId: string) => known.some((old) => old.tempId === tempId && old.failed);
      if (pending !== known) {
        for (const { tempId, failed } of pending) if (failed && !hadFailed(tempId)) unreported.push(tempId);
        known = pending;
      }
      if (unreported.length === 0) return;
      // Delayed, because the code that sent the message may show the error itself and remove the message.
      clearTimeout(timer);
      timer = setTimeout(reportFailures);
    };
    const end = subscribeStore(hear);
    // The last session may have left failed messages.
    hear();
    return () => {
      end();
      clearTimeout(timer);
    };
  }, []);
}
