/*
 * Holds the actions on a memory that several places offer: the menu items, the dialog that
 * confirms a deletion, and the bar to decide on a proposal. Discarding a proposal is the deletion
 * of its entry, so the menu and the dialog serve both cases and differ in wording and icons. The
 * bar opens that same dialog to discard, and calls acceptProposal to accept. Both ways end alike:
 * the callbacks run first, then comes the notice, and the reload of the memories is last.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { useAttempt } from '@/ui/use-attempt';
import { toastFailure } from '@/ui/use-request';
import { acceptProposal } from './accept-proposal';
import { reloadMemories } from './memory-store';
import { notifyMemory } from './notices';
import { openMemoryInSettings } from './pending-memory';
import { isProposal, proposedText } from './records';
import { useMemoryOrigin } from './use-memory-origin';

interface MemoryRowMenuProps {
  entry: MemoryEntry;
  onEdit: () => void;
  onDelete: () => void;
  /**
   * Without it, the menu has no item for the net.
   */
  onShowInNet?: () => void;
}

/** The menu items for a memory. */
export function MemoryRowMenu({ entry, onEdit, onDelete, onShowInNet }: MemoryRowMenuProps) {
  const proposal = isProposal(entry);
  // The separator needs an item above it. A proposal with a revision_count of 0 and no onShowInNet
  // has just the discard item, so the separator is left out.
  const hasMore = !proposal || entry.revision_count > 0 || onShowInNet;
  return (
    <>
      {!proposal && (
        <MenuItem icon="edit" onSelect={onEdit}>
          {translate('memory.edit')}
        </MenuItem>
      )}
      {entry.revision_count > 0 && (
        <MenuItem icon="history" onSelect={() => openMemoryInSettings(entry.id)}>
          {translate('memory.history')}
        </MenuItem>
      )}
      {onShowInNet && (
        <MenuItem icon="memory" onSelect={onShowInNet}>
          {translate('armem.showInNet')}
        </MenuItem>
      )}
      {hasMore && <MenuSeparator />}
      <MenuItem
        icon={proposal ? 'x' : 'trash'}
        tone="danger"
        onSelect={onDelete}
        sub={
          proposal
            ? translate('memory.discardLead', { name: entry.proposal_for })
            : translate('armem.deleteSub')
        }
      >
        {translate(proposal ? 'memory.discard' : 'armem.deleteMenu')}
      </MenuItem>
    </>
  );
}

interface MemoryDeleteDialogProps {
  entry: MemoryEntry;
  onClose: () => void;
  /**
   * Runs after a successful deletion, not when the person cancels.
   */
  onDone?: () => void;
}

/**
 * Asks before it deletes an entry, or discards it if the entry is a proposal.
 */
export function MemoryDeleteDialog({ entry, onClose, onDone }: MemoryDeleteDialogProps) {
  const { error, attempt } = useAttempt(
    (failure) => `${translate('memory.actionFailed')}: ${errorText(failure)}`,
  );
  const proposal = isProposal(entry);
  // If the deletion fails, nothing below it runs, so the dialog stays open and can show the error.
  // The callbacks come before the reload so that the panel of the entry is dealt with before the
  // entry disappears from the list.
  const remove = async () => {
    await getApi()!.deleteMemory(entry.id);
    onClose();
    onDone?.();
    notifyMemory(
      proposal ? translate('memory.discardedToast') : translate('memory.deletedToast', { name: entry.name }),
    );
    await reloadMemories();
  };
  return (
    <ConfirmDialog
      mark={proposal ? 'x' : 'memory'}
      title={
        proposal ? translate('memory.discardTitle') : translate('memory.deleteTitle', { name: entry.name })
      }
      confirm={translate(proposal ? 'memory.discard' : 'armem.deleteConfirm')}
      error={error}
      onConfirm={() => attempt(remove)}
      onClose={onClose}
    >
      {proposal
        ? translate('memory.discardLead', { name: entry.proposal_for })
        : translate('armem.deleteLead')}
    </ConfirmDialog>
  );
}

interface ProposalBarProps {
  proposal: MemoryEntry;
  /** Whether to show the proposed text. */
  full?: boolean;
  /** Opens the proposal, where it can be read and accepted. If set, the bar itself has no button to accept it. */
  onOpen?: () => void;
  /**
   * Runs after the proposal was accepted or discarded, before the memories are loaded again.
   */
  onDone?: () => void;
}

/**
 * Shows who proposes a change to which entry, with the buttons to decide on it. The text to be
 * accepted is handed to the consent button through `about`, so that the consent refers to exactly
 * this proposal.
 */
export function ProposalBar({ proposal, full, onOpen, onDone }: ProposalBarProps) {
  const [accepting, setAccepting] = useState(false);
  const [discarding, setDiscarding] = useState(false);
  const origin = useMemoryOrigin();
  // Falls back to the proposal's own name if `proposal_for` is empty, so the texts have a name to
  // show.
  const name = proposal.proposal_for || proposal.name;
  // Handles its own failures with a toast, as the bar has no place for an error. acceptProposal
  // resolves even after a failed request if the list shows that the proposal was taken over, and
  // that counts as accepted here too.
  const accept = async () => {
    setAccepting(true);
    try {
      await acceptProposal(proposal);
    } catch (failure) {
      toastFailure('memory.actionFailed', failure);
      // Makes the buttons usable again for another try; the proposal stays as it was in the list.
      setAccepting(false);
      return;
    }
    onDone?.();
    notifyMemory(translate('memory.acceptedToast', { name }));
    await reloadMemories();
    // Reset after the reload and not before: until the new list is there, the bar can still be on
    // screen, and its button would offer to accept a proposal that is already gone.
    setAccepting(false);
  };
  return (
    <div className="mem-proposal">
      <p>
        <b>{origin.name(proposal.origin)}</b>{' '}
        {full
          ? translate('armem.proposalWants', { name, text: proposal.description })
          : translate('armem.proposalWantsShort', { name })}
      </p>
      <div className="mem-proposal-actions">
        {onOpen ? (
          <Button size="sm" onClick={onOpen}>
            {translate('armem.proposalOpen')}
          </Button>
        ) : (
          <ConsentButton
            about={proposedText(proposal)}
            size="sm"
            variant="primary"
            loading={accepting}
            onClick={() => void accept()}
          >
            {translate('memory.accept')}
          </ConsentButton>
        )}
        <Button size="sm" variant="ghost" disabled={accepting} onClick={() => setDiscarding(true)}>
          {translate('memory.discard')}
        </Button>
      </div>
      {discarding && (
        <MemoryDeleteDialog entry={proposal} onClose={() => setDiscarding(false)} onDone={onDone} />
      )}
    </div>
  );
}
