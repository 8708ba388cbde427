/*
 * Renders the memories as a list: proposals on top as bars, then one section per type. The list
 * holds no state of its own and reports actions through callbacks, using node ids for selection
 * and whole entries for editing and deleting. The graph view is needed here just for the colour of
 * the source, so that a row can match its entry in the net.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { useRef } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { AreaRowMenu } from '@/ui/area/area-row-menu';
import { NearRows } from '@/ui/area/near-rows';
import { useRowFocus } from '@/ui/row-focus';
import { MemoryRowMenu, ProposalBar } from './memory-actions';
import { MemoryGlyph } from './memory-glyph';
import { memoryNodeId } from './memory-graph';
import { groupMemories, isProposal, memoryConfidenceLabel, memoryTitle, memoryTypeLabel } from './records';
import { hubColorCss, type MemoryGraphView } from './use-memory-graph';
import { useMemoryOrigin } from './use-memory-origin';

/**
 * NearRows gets this one number for a whole section, so the rows are taken to be equally high,
 * whatever text they contain.
 */
const ROW_PX = 44;

interface MemoryListProps {
  memories: readonly MemoryEntry[];
  proposals: readonly MemoryEntry[];
  /**
   * Comes from the same entries as the net. Rows look up their node in it to find the colour.
   */
  view: MemoryGraphView;
  selectedId: string | null;
  /**
   * Takes a node id such as "m:12", not the bare id of the entry.
   */
  onSelect: (nodeId: string) => void;
  onShowInNet: (nodeId: string) => void;
  onEdit: (entry: MemoryEntry) => void;
  onDelete: (entry: MemoryEntry) => void;
}

/**
 * The props other than the two lists are collected in "rows" and handed on to each memory row
 * unchanged, so a new row prop needs no change here.
 */
export function MemoryList({ memories, proposals, ...rows }: MemoryListProps) {
  const list = useRef<HTMLDivElement>(null);
  // One key handler on the container serves the rows inside, which it reaches through the ref.
  const moveFocus = useRowFocus(list);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the rows inside have the focus
    <div ref={list} className="ar-body bw-scroll" onKeyDown={moveFocus}>
      {proposals.length > 0 && (
        <>
          <AreaSectionHead n={proposals.length}>{translate('memory.group.proposals')}</AreaSectionHead>
          {proposals.map((proposal) => (
            <ProposalBar
              key={proposal.id}
              proposal={proposal}
              onOpen={() => rows.onSelect(memoryNodeId(proposal.id))}
            />
          ))}
        </>
      )}
      {groupMemories(memories).map(({ key, items }) => (
        <section key={key}>
          <AreaSectionHead n={items.length}>{memoryTypeLabel(key)}</AreaSectionHead>
          <NearRows items={items} height={ROW_PX} first>
            {(near) => near.map((entry) => <MemoryRow key={entry.id} entry={entry} {...rows} />)}
          </NearRows>
        </section>
      ))}
    </div>
  );
}

/**
 * Derived from the list's props, so the two can't drift apart when a callback changes.
 */
type MemoryRowProps = Omit<MemoryListProps, 'memories' | 'proposals'> & { entry: MemoryEntry };

function MemoryRow({ entry, view, selectedId, onSelect, onShowInNet, onEdit, onDelete }: MemoryRowProps) {
  const origin = useMemoryOrigin().text(entry.origin);
  const id = memoryNodeId(entry.id);
  // May be undefined if the view has no node for this entry. The colour lookup below then passes
  // undefined on instead of failing.
  const node = view.nodeById.get(id);
  // Colours are keyed by the bare hub id, which is what "by" holds. The check of the kind is
  // needed because hub nodes have no "by".
  const color = hubColorCss(node?.kind === 'memory' ? view.colors.get(node.by) : undefined);
  // A confirmed entry or a proposal shows its origin alone. Others show the confidence label, a
  // dot and then the origin.
  const sure = entry.confidence === 'confirmed' || isProposal(entry);
  return (
    <AreaRow
      tight
      label={entry.name}
      current={id === selectedId}
      lead={<MemoryGlyph type={entry.type} confidence={entry.confidence} color={color} />}
      title={memoryTitle(entry)}
      sub={entry.description}
      rest={
        <span className="mem-by">
          {sure ? origin : `${memoryConfidenceLabel(entry.confidence)} · ${origin}`}
        </span>
      }
      hover={
        <>
          <IconButton icon="edit" size="sm" label={translate('memory.edit')} onClick={() => onEdit(entry)} />
          <AreaRowMenu>
            <MemoryRowMenu
              entry={entry}
              onEdit={() => onEdit(entry)}
              onDelete={() => onDelete(entry)}
              onShowInNet={() => onShowInNet(id)}
            />
          </AreaRowMenu>
        </>
      }
      onOpen={() => onSelect(id)}
    />
  );
}
