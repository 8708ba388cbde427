/*
 * Offers the buttons that accept or discard a proposed memory, and the helper that reports how
 * such an action ended. Both buttons send their request through `attempt`, which turns a failure
 * into a toast and a false result. The owner hears of a decision through onDone, and only if it
 * succeeded.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { toastFailure } from '@/ui/use-request';
import { acceptProposal } from '../accept-proposal';
import { proposedText } from '../records';

/** Runs an action and shows whether it succeeded or failed. Returns true on success. */
export async function attempt(work: () => Promise<unknown>, done: string | (() => string)): Promise<boolean> {
  try {
    await work();
  } catch (failure) {
    toastFailure('memory.actionFailed', failure);
    return false;
  }
  // A function is called only now, after the work, so its text can contain the result.
  showToast({ title: typeof done === 'string' ? done : done(), tone: 'ok' });
  return true;
}

interface ProposalActionsProps {
  entry: MemoryEntry;
  onDone: () => void;
}

/**
 * Accepting needs no second dialog, but its button is given the full proposed text as what the
 * person agrees to. Discarding asks first.
 */
export function ProposalActions({ entry, onDone }: ProposalActionsProps) {
  const [accepting, setAccepting] = useState(false);
  const [asking, setAsking] = useState(false);
  // Names the entry that the proposal would change, or the entry itself if there is none.
  const name = entry.proposal_for || entry.name;
  const accept = async () => {
    setAccepting(true);
    const done = await attempt(() => acceptProposal(entry), translate('memory.acceptedToast', { name }));
    // Runs after a failure too, because `attempt` returns false instead of throwing. Otherwise
    // both buttons would stay blocked.
    setAccepting(false);
    if (done) onDone();
  };
  // Deletes the proposal's own entry by its id, not the one it refers to. After a failure the
  // question stays open for another try.
  const discard = async () => {
    const done = await attempt(() => getApi()!.deleteMemory(entry.id), translate('memory.discardedToast'));
    if (!done) return;
    setAsking(false);
    onDone();
  };
  return (
    <>
      <Button
        size="sm"
        variant="ghost"
        disabled={accepting}
        aria-description={name}
        onClick={() => setAsking(true)}
      >
        {translate('memory.discard')}
      </Button>
      <ConsentButton
        about={proposedText(entry)}
        size="sm"
        variant="primary"
        icon="check"
        loading={accepting}
        aria-description={name}
        onClick={() => void accept()}
      >
        {translate('memory.accept')}
      </ConsentButton>
      {asking && (
        <ConfirmDialog
          mark="trash"
          title={translate('memory.discardTitle')}
          confirm={translate('memory.discard')}
          onConfirm={discard}
          onClose={() => setAsking(false)}
        >
          {translate('memory.discardLead', { name })}
        </ConfirmDialog>
      )}
    </>
  );
}
