/*
 * Shows one memory in the side panel: its text, its facts, the proposals that affect it and its
 * neighbours in the graph, with the actions to edit, delete or accept. A proposal is a memory
 * entry too and goes through the same component, but it can't be edited here and gets a bar to
 * accept or discard it instead. The edit state belongs to the parent, while the question before
 * deleting is local state. After a change the memories are loaded again, and the panel gets the
 * new entry through its props.
 */
import { Button } from 'bolm-ui/button';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu } from 'bolm-ui/menu';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { FactList } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { formatRelative } from '@/ui/dates';
import { Connections, kindText, type NodePanelProps } from './connections';
import { MemoryDeleteDialog, MemoryRowMenu, ProposalBar } from './memory-actions';
import { MemoryEditDialog } from './memory-edit-dialog';
import type { GraphNode, MemoryGraphNode } from './memory-graph';
import { reloadMemories, setMemoryMode } from './memory-store';
import { HubFace } from './net-stage';
import { closeEntryPanel, closeMemoryPanel } from './panel-steps';
import { openMemoryInSettings } from './pending-memory';
import { isProposal, memoryConfidenceLabel, memoryTitle, memoryTypeLabel } from './records';
import type { MemoryGraphView } from './use-memory-graph';
import { useMemoryOrigin } from './use-memory-origin';

function Facts({
  entry,
  hub,
  view,
}: {
  entry: MemoryEntry;
  /**
   * The node of the entry's hub, or undefined if the view has none for it.
   */
  hub: GraphNode | undefined;
  view: MemoryGraphView;
}) {
  const origin = useMemoryOrigin();
  // The last change can come from someone other than the origin, so the two rows get their texts
  // from different fields.
  const by = origin.text(entry.updated_by);
  // Without a hub in the view, or for a hub of the kind 'other', the origin row has text alone.
  const face = hub?.kind === 'hub' && hub.hub.kind !== 'other' && (
    <HubFace hub={hub.hub} name={view.hubName(hub.hub)} size={16} still />
  );
  return (
    <FactList
      rows={[
        [translate('armem.conf'), memoryConfidenceLabel(entry.confidence)],
        [
          translate('memory.origin'),
          <span key="origin" className="mem-fact">
            {face}
            <span>
              {origin.text(entry.origin)}
              {entry.created_at && ` · ${formatRelative(entry.created_at)}`}
            </span>
          </span>,
        ],
        [
          translate('armem.changed'),
          entry.updated_at
            ? translate('armem.changedBy', { by, when: formatRelative(entry.updated_at), n: entry.version })
            : translate('armem.changedByNoTime', { by, n: entry.version }),
        ],
      ]}
    />
  );
}

interface EntryPanelProps extends NodePanelProps {
  node: MemoryGraphNode;
  /**
   * The loaded memories, in which the panel looks for proposals for its entry.
   */
  list: readonly MemoryEntry[];
  /**
   * Decides whether the menu offers to switch to the net.
   */
  canShowInNet: boolean;
  /**
   * Held by the parent, which has to keep the node alive while the form is open, even if the entry
   * leaves the list.
   */
  editing: boolean;
  onEdit: (editing: boolean) => void;
}

export function EntryPanel(props: EntryPanelProps) {
  const { node, view, near, back, list, canShowInNet, editing, onEdit } = props;
  const [deleting, setDeleting] = useState(false);
  const entry = node.memory;
  const proposal = isProposal(entry);
  const name = entry.name.toLowerCase();
  // Upper and lower case don't matter, as in acceptProposal: a proposal for "Prices" appears at
  // the entry "prices". A proposal gets no bars for others, just the one for itself.
  const proposals = proposal ? [] : list.filter((other) => other.proposal_for?.toLowerCase() === name);
  const title = memoryTitle(entry);
  // Proposals can have a history as well, and for them the foot of the panel is shown only in that
  // case.
  const history = entry.revision_count > 0;
  const edit = () => onEdit(true);
  // Runs once the shown entry itself is gone: deleted, or, for a proposal, accepted or discarded.
  // The bars of other proposals don't get it, because the entry they are for stays open after
  // their decision.
  const done = () => closeEntryPanel(node.id);
  return (
    <AreaDetailPanel
      label={title}
      crumb={proposal ? translate('armem.proposalCrumb') : memoryTypeLabel(entry.type)}
      onClose={closeMemoryPanel}
      {...back}
      actions={
        <>
          {!proposal && <IconButton icon="edit" label={translate('memory.edit')} onClick={edit} />}
          <Menu align="end" trigger={<IconButton icon="more" label={translate('memory.more')} />}>
            <MemoryRowMenu
              entry={entry}
              onEdit={edit}
              onDelete={() => setDeleting(true)}
              onShowInNet={canShowInNet ? () => setMemoryMode('net') : undefined}
            />
          </Menu>
        </>
      }
      foot={
        (!proposal || history) && (
          <div className="mem-foot">
            {history && (
              <Button variant="ghost" onClick={() => openMemoryInSettings(entry.id)}>
                {translate('memory.history')}
              </Button>
            )}
            {!proposal && <Button onClick={edit}>{translate('memory.edit')}</Button>}
          </div>
        )
      }
    >
      <h3 className="mem-title">{title}</h3>
      <p className="mem-lead">{entry.description}</p>
      {proposal && <ProposalBar proposal={entry} onDone={done} />}
      {proposals.map((each) => (
        <ProposalBar key={each.id} proposal={each} full />
      ))}
      <p className="mem-content">{entry.content}</p>
      <Facts entry={entry} hub={view.nodeById.get(`h:${node.by}`)} view={view} />
      <Connections
        view={view}
        near={near}
        from={node.id}
        title={translate('memory.net.near')}
        empty={translate('memory.net.nearEmpty')}
        sub={kindText}
      />
      {editing && (
        <MemoryEditDialog
          entry={entry}
          onClose={() => onEdit(false)}
          onSaved={async () => {
            // The form closes before the reload, so it doesn't stay open for as long as the list
            // takes to arrive. This also lets go of the node that the parent kept for editing, and
            // the panel then depends on the loaded list again.
            onEdit(false);
            await reloadMemories();
          }}
        />
      )}
      {deleting && <MemoryDeleteDialog entry={entry} onClose={() => setDeleting(false)} onDone={done} />}
    </AreaDetailPanel>
  );
}
