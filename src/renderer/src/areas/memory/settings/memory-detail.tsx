/*
 * Shows one memory entry in the settings, with its facts, its earlier versions and its form.
 * MemoryDetail loads the entry and switches between the read-only page and the form; the smaller
 * components only display what it passes down. Deleting the entry, or deciding on a proposal, ends
 * in the onBack callback, which leaves this view. Saving stays here and loads the entry again.
 */
import { Button } from 'bolm-ui/button';
import { Disclosure } from 'bolm-ui/disclosure';
import { MenuItem } from 'bolm-ui/menu';
import { Skeleton } from 'bolm-ui/skeleton';
import { useEffect, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { MemoryEntry, MemoryOrigin, MemoryRevision } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatRelative } from '@/ui/dates';
import { ErrorBanner } from '@/ui/error-banner';
import { useSaveGuard } from '@/ui/save/save-bar-section';
import {
  SettingsCard,
  SettingsField,
  SettingsGroupHead,
  SettingsLine,
  SettingsPageHead,
} from '@/ui/settings-rows';
import { useLatestLoad } from '@/ui/use-latest-load';
import { isProposal, memoryConfidenceLabel, memoryTitle, memoryTypeLabel } from '../records';
import { useMemoryOrigin } from '../use-memory-origin';
import { MemoryForm } from './memory-form-page';
import { attempt, ProposalActions } from './proposal-actions';
import { useMemoryChanges } from './use-memory-changes';

/** Asks about unsaved edits before it goes back. */
export function MemoryBackLink({ onClick }: { onClick: () => void }) {
  // The guard gets the callback instead of this link calling it directly, so it can ask first and
  // go back later or not at all.
  const guard = useSaveGuard();
  return (
    <Button
      variant="ghost"
      size="sm"
      icon="chevronLeft"
      className="mem-back"
      // The clicked row of the list has disappeared. This also scrolls to the top of the entry.
      autoFocus
      onClick={() => guard(onClick)}
    >
      {translate('memory.title')}
    </Button>
  );
}

/** Joins the known parts of a line. */
const line = (...parts: (string | false | undefined)[]): string => parts.filter(Boolean).join(' · ');
/**
 * Passes a missing time through as undefined, which `line` then drops together with its separator.
 */
const when = (time: string | undefined) => time && formatRelative(time);

interface EntryProps {
  entry: MemoryEntry;
  onBack: () => void;
}

/**
 * The two lower fields join the parts that are known: author, time and version become 'Ann ·
 * yesterday · v3', and without a time just 'Ann · v3'. The version belongs to the last change, so
 * the origin line goes without it.
 */
function Facts({ entry }: { entry: MemoryEntry }) {
  const origin = useMemoryOrigin();
  const version = translate('memory.version', { n: entry.version });
  return (
    <SettingsCard>
      <SettingsField title={translate('memory.fieldType')}>{memoryTypeLabel(entry.type)}</SettingsField>
      <SettingsField title={translate('memory.fieldConfidence')}>
        {memoryConfidenceLabel(entry.confidence)}
      </SettingsField>
      <SettingsField title={translate('memory.origin')}>
        {line(origin.text(entry.origin), when(entry.created_at))}
      </SettingsField>
      <SettingsField title={translate('armem.changed')}>
        {line(origin.text(entry.updated_by), when(entry.updated_at), version)}
      </SettingsField>
    </SettingsCard>
  );
}

/**
 * Lists the revisions in the order in which they arrive. The time beside an author is
 * superseded_at, so it tells when that version was replaced, not when it was written. A revision
 * whose change_reason is 'delete' is marked as such.
 */
function History({ revisions }: { revisions: readonly MemoryRevision[] }) {
  const origin = useMemoryOrigin();
  const by = (author: MemoryOrigin | null, time: string | undefined) => line(origin.text(author), when(time));
  return (
    <>
      <SettingsGroupHead count={revisions.length}>{translate('memory.history')}</SettingsGroupHead>
      <SettingsCard>
        {revisions.map((revision, index) => (
          <Disclosure
            key={index}
            className="mem-revision"
            label={
              <>
                {translate('memory.version', { n: revision.version })}
                {revision.change_reason === 'delete' && <small> {translate('memory.historyDeleted')}</small>}
                <small>{by(revision.written_by, revision.superseded_at)}</small>
              </>
            }
          >
            <p>{revision.description}</p>
            <p className="mem-old">{revision.content}</p>
          </Disclosure>
        ))}
      </SettingsCard>
    </>
  );
}

/**
 * Asks before it deletes the entry for good from this view's point of view: success leads back to
 * the list.
 */
function DeleteDialog({ entry, onBack, onClose }: EntryProps & { onClose: () => void }) {
  const remove = async () => {
    const done = await attempt(
      () => getApi()!.deleteMemory(entry.id),
      translate('memory.deletedToast', { name: entry.name }),
    );
    // After a failure, `attempt` has already shown a toast. The dialog stays open, so the person
    // can try again or cancel.
    if (!done) return;
    onClose();
    onBack();
  };
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('memory.deleteTitle', { name: entry.name })}
      confirm={translate('memory.delete')}
      onConfirm={remove}
      onClose={onClose}
    >
      {translate('memory.deleteLead')}
    </ConfirmDialog>
  );
}

interface EntryPageProps extends EntryProps {
  revisions: readonly MemoryRevision[];
  onEdit: () => void;
}

/**
 * A proposal can't be edited here. Instead of the edit button it gets a card with the buttons to
 * accept or discard it, and both lead back when they succeed. Deleting is offered in the menu for
 * proposals and normal entries alike. The history appears only if the entry counts revisions and
 * some were loaded.
 */
function EntryPage({ entry, revisions, onEdit, onBack }: EntryPageProps) {
  const [deleting, setDeleting] = useState(false);
  const origin = useMemoryOrigin();
  const proposal = isProposal(entry);
  return (
    <>
      <SettingsPageHead
        title={memoryTitle(entry)}
        sub={entry.description}
        end={
          !proposal && (
            <Button size="sm" icon="edit" onClick={onEdit}>
              {translate('memory.edit')}
            </Button>
          )
        }
        menuLabel={translate('memory.more')}
        menu={
          <MenuItem icon="trash" tone="danger" onSelect={() => setDeleting(true)}>
            {translate('memory.delete')}
          </MenuItem>
        }
      />
      {proposal && (
        <SettingsCard soft>
          <SettingsLine
            lead="sparkle"
            title={translate('memory.proposalHint', {
              by: origin.name(entry.origin),
              name: entry.proposal_for,
            })}
            end={<ProposalActions entry={entry} onDone={onBack} />}
          />
        </SettingsCard>
      )}
      <SettingsCard>
        <p className="mem-content mem-content--card">{entry.content}</p>
      </SettingsCard>
      <Facts entry={entry} />
      {entry.revision_count > 0 && revisions.length > 0 && <History revisions={revisions} />}
      {deleting && <DeleteDialog entry={entry} onBack={onBack} onClose={() => setDeleting(false)} />}
    </>
  );
}

/**
 * Data and failure are looked at separately: with neither, the skeleton is shown; with both, the
 * error banner stands above the entry that is already there. The form is open only while `editing`
 * is true and there is data.
 */
export function MemoryDetail({ id, onBack }: { id: string; onBack: () => void }) {
  const [editing, setEditing] = useState(false);
  const { data, failure, load } = useLatestLoad(id, () => getApi()!.getMemory(id));
  useMemoryChanges(() => {
    // While the person is editing, don't replace the entry. Saving reloads it.
    if (!editing) void load();
  });
  // A 404 means that the entry no longer exists, for example because it was deleted elsewhere.
  // That isn't shown as an error with a retry button, but leads back.
  const gone = failure !== null && toApiError(failure).status === 404;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the entry is gone or its form is closed
  useEffect(() => {
    // Leaving while the form is open would throw away what the person has typed. The effect also
    // depends on `editing`, so it runs again and goes back as soon as the form is closed.
    if (gone && !editing) onBack();
  }, [gone, editing]);

  // The back link goes up one level at a time: from the form to the entry, and from the entry to
  // the list.
  return (
    <>
      <MemoryBackLink onClick={editing ? () => setEditing(false) : onBack} />
      {failure !== null && !gone && <ErrorBanner onRetry={() => void load()}>{failure}</ErrorBanner>}
      {!data && failure === null && (
        <div className="mem-panel-loading" role="status" aria-label={translate('loading')}>
          <Skeleton w="40%" h={18} />
          <Skeleton w="70%" h={12} r={3} />
          <Skeleton h={96} r={12} />
        </div>
      )}
      {data && editing && (
        <>
          <SettingsPageHead title={translate('memory.edit')} sub={data.memory.name} />
          <MemoryForm
            entry={data.memory}
            onCancel={() => setEditing(false)}
            onSaved={() => {
              setEditing(false);
              // This load is needed even if saving also reports a change, because the handler
              // above ignores changes for as long as the form is open.
              void load();
            }}
          />
        </>
      )}
      {data && !editing && (
        <EntryPage
          entry={data.memory}
          revisions={data.revisions}
          onEdit={() => setEditing(true)}
          onBack={onBack}
        />
      )}
    </>
  );
}
