import { Button } from 'bolm-ui/button';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu } from 'bolm-ui/menu';
import { Skeleton } from 'bolm-ui/skeleton';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { MemoryEntry } from '@/lib/api/memory';
import { translate } from '@/lib/texts/translate';
import { closeAreaPanel, openAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AreaEmptyLine, AreaSectionHead, FactList } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { AreaRow } from '@/ui/area/area-row';
import { formatRelative } from '@/ui/dates';
import { useRowFocus } from '@/ui/row-focus';
import { MemoryDeleteDialog, MemoryRowMenu, ProposalBar } from './memory-actions';
import { MemoryEditDialog } from './memory-edit-dialog';
import { MemoryGlyph } from './memory-glyph';
import {
  type GraphNode,
  type HubGraphNode,
  type MemoryGraphNode,
  memoryNeighbours,
  type Neighbour,
} from './memory-graph';
import { reloadMemories, setMemoryMode, useMemoryStore } from './memory-store';
import { HubFace } from './net-stage';
import { openMemoryInSettings } from './pending-memory';
import { isProposal, memoryConfidenceLabel, memoryTitle, memoryTypeLabel } from './records';
import { hubColorCss, hubLeadText, type MemoryGraphView, useMemoryGraph } from './use-memory-graph';
import { useMemoryOrigin } from './use-memory-origin';
import './memory.css';

/** The way through connections that the person has come. */
const steps: { from: string; to: string }[] = [];

export function closeMemoryPanel(): void {
  steps.length = 0;
  closeAreaPanel('memory');
}

export function openNearEntry(from: string, to: string): void {
  steps.push({ from, to });
  openAreaPanel('memory', to);
}

/** Whoever came another way than through the last step has left that way for good. */
export function stepBefore(current: string): string | null {
  const last = steps.at(-1);
  if (last?.to === current) return last.from;
  steps.length = 0;
  return null;
}

function goBack(): void {
  const step = steps.pop();
  if (step) openAreaPanel('memory', step.from);
}

const kindText = ({ kind, weight }: Neighbour): string =>
  translate(`memory.net.kind.${kind}`, { n: Math.round(weight * 100) });

interface NodePanelProps {
  view: MemoryGraphView;
  near: Neighbour[];
  back: { onBack?: () => void; backLabel?: string };
}

const titleOf = (view: MemoryGraphView, node: GraphNode | undefined): string => {
  if (!node) return '';
  return node.kind === 'hub' ? view.hubName(node.hub) : memoryTitle(node.memory);
};

function colorOf(view: MemoryGraphView, node: GraphNode): string {
  return hubColorCss(view.colors.get(node.kind === 'hub' ? node.hub.id : node.by));
}

interface ConnectionsProps extends Pick<NodePanelProps, 'view' | 'near'> {
  from: string;
  title: string;
  empty: string;
  sub: (neighbour: Neighbour, node: GraphNode) => string;
}

function Connections({ view, near, from, title, empty, sub }: ConnectionsProps) {
  const list = useRef<HTMLElement>(null);
  const moveFocus = useRowFocus(list);
  const row = (neighbour: Neighbour): ReactNode => {
    const node = view.nodeById.get(neighbour.id);
    if (!node) return null;
    return (
      <AreaRow
        key={node.id}
        tight
        lead={
          <span className="mem-near-lead">
            {node.kind === 'hub' ? (
              <HubFace hub={node.hub} name={view.hubName(node.hub)} size={18} still />
            ) : (
              <MemoryGlyph
                type={node.memory.type}
                confidence={isProposal(node.memory) ? 'confirmed' : node.memory.confidence}
                color={colorOf(view, node)}
              />
            )}
          </span>
        }
        title={titleOf(view, node)}
        sub={sub(neighbour, node)}
        onOpen={() => openNearEntry(from, node.id)}
      />
    );
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the rows in it have the focus
    <section ref={list} onKeyDown={moveFocus} className="mem-near">
      <AreaSectionHead n={near.length}>{title}</AreaSectionHead>
      {near.length > 0 ? near.map(row) : <AreaEmptyLine>{empty}</AreaEmptyLine>}
    </section>
  );
}

function HubPanel({ node, view, near, back }: NodePanelProps & { node: HubGraphNode }) {
  const name = view.hubName(node.hub);
  return (
    <AreaDetailPanel label={name} crumb={translate('armem.origin')} onClose={closeMemoryPanel} {...back}>
      <header className="mem-panel-hub">
        <HubFace hub={node.hub} name={name} size={36} still />
        <h3>{name}</h3>
      </header>
      <p className="mem-lead">{hubLeadText(node.hub, name)}</p>
      <Connections
        view={view}
        near={near}
        from={node.id}
        title={translate('armem.memories')}
        empty={translate('memory.noMatch')}
        sub={(_, other) => (other.kind === 'memory' ? memoryTypeLabel(other.memory.type) : '')}
      />
    </AreaDetailPanel>
  );
}

function Facts({
  entry,
  hub,
  view,
}: {
  entry: MemoryEntry;
  hub: GraphNode | undefined;
  view: MemoryGraphView;
}) {
  const origin = useMemoryOrigin();
  const by = origin.text(entry.updated_by);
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
  list: readonly MemoryEntry[];
  canShowInNet: boolean;
}

function EntryPanel({ node, view, near, back, list, canShowInNet }: EntryPanelProps) {
  const [editing, setEditing] = useState(false);
  const [deleting, setDeleting] = useState(false);
  const entry = node.memory;
  const proposal = isProposal(entry);
  const name = entry.name.toLowerCase();
  const proposals = proposal ? [] : list.filter((other) => other.proposal_for?.toLowerCase() === name);
  const title = memoryTitle(entry);
  const history = entry.revision_count > 0;
  const edit = () => setEditing(true);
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
      {proposal && <ProposalBar proposal={entry} onDone={closeMemoryPanel} />}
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
          onClose={() => setEditing(false)}
          onSaved={async () => {
            setEditing(false);
            await reloadMemories();
          }}
        />
      )}
      {deleting && (
        <MemoryDeleteDialog entry={entry} onClose={() => setDeleting(false)} onDone={closeMemoryPanel} />
      )}
    </AreaDetailPanel>
  );
}

/** One hub or one memory beside the work. */
export function MemoryEntryPanel({ id }: { id: string }) {
  const { list, links, mode } = useMemoryStore();
  const view = useMemoryGraph(list, links);
  const memoryOpen = useStore((state) => state.memoryOpen);
  const node = view.nodeById.get(id);
  const from = stepBefore(id);

  useEffect(() => {
    if (list === null) void reloadMemories();
    else if (!node) closeMemoryPanel();
  }, [list, node]);

  if (!node)
    return (
      <AreaDetailPanel
        label={translate('armem.entry')}
        crumb={<Skeleton w={80} />}
        onClose={closeMemoryPanel}
      >
        <div className="mem-panel-loading">
          <Skeleton w="60%" h={16} />
          <Skeleton w="90%" />
          <Skeleton w="80%" />
          <Skeleton w="70%" />
        </div>
      </AreaDetailPanel>
    );
  const shared: NodePanelProps = {
    view,
    near: memoryNeighbours(view.graph, id),
    back: from
      ? {
          onBack: goBack,
          backLabel: translate('armem.back', { name: titleOf(view, view.nodeById.get(from)) }),
        }
      : {},
  };
  if (node.kind === 'hub') return <HubPanel {...shared} node={node} />;
  return (
    <EntryPanel {...shared} node={node} list={list ?? []} canShowInNet={memoryOpen && mode === 'list'} />
  );
}
