/*
 * Lists the graph neighbours of the node that a panel shows, for both the hub panel and the memory
 * panel, and holds the text and colour helpers that go with it. The caller works out `near` and
 * decides through `sub` what the second line of a row says. Each neighbour is looked up in the
 * view by its id, drawn as a hub face or a memory glyph, and opened as a step from the current
 * node.
 */
import { type ReactNode, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { useRowFocus } from '@/ui/row-focus';
import { MemoryGlyph } from './memory-glyph';
import type { GraphNode, Neighbour } from './memory-graph';
import { HubFace } from './net-stage';
import { openNearEntry } from './panel-steps';
import { isProposal, memoryTitle } from './records';
import { hubColorCss, type MemoryGraphView } from './use-memory-graph';
/**
 * The weight is a fraction shown in percent: 0.756 gives n = 76.
 */
export const kindText = ({ kind, weight }: Neighbour): string =>
  translate(`memory.net.kind.${kind}`, { n: Math.round(weight * 100) });

export interface NodePanelProps {
  view: MemoryGraphView;
  near: Neighbour[];
  back: { onBack?: () => void; backLabel?: string };
}

/**
 * Accepts undefined so that a lookup in `nodeById` can be passed on directly, as for the label of
 * the back button.
 */
export const titleOf = (view: MemoryGraphView, node: GraphNode | undefined): string => {
  if (!node) return '';
  return node.kind === 'hub' ? view.hubName(node.hub) : memoryTitle(node.memory);
};

/**
 * The colours are keyed by hub id, so a memory looks up its hub in `by` and takes the same colour.
 */
function colorOf(view: MemoryGraphView, node: GraphNode): string {
  return hubColorCss(view.colors.get(node.kind === 'hub' ? node.hub.id : node.by));
}

interface ConnectionsProps extends Pick<NodePanelProps, 'view' | 'near'> {
  from: string;
  title: string;
  empty: string;
  /**
   * Gets both halves because kind and weight belong to the link, while the memory type belongs to
   * the node.
   */
  sub: (neighbour: Neighbour, node: GraphNode) => string;
}

export function Connections({ view, near, from, title, empty, sub }: ConnectionsProps) {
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
    // biome-ignore lint/a11y/noStaticElementInteractions: the rows inside have the focus
    <section ref={list} onKeyDown={moveFocus} className="mem-near">
      <AreaSectionHead n={near.length}>{title}</AreaSectionHead>
      {near.length > 0 ? near.map(row) : <AreaEmptyLine>{empty}</AreaEmptyLine>}
    </section>
  );
}
