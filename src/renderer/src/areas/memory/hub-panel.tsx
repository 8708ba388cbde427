/*
 * Shows a hub in the side panel: its face, name and lead text, followed by the nodes connected to
 * it. It keeps no state, since the parent passes in the view, the neighbours and the way back.
 */
import { translate } from '@/lib/texts/translate';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { Connections, type NodePanelProps } from './connections';
import type { HubGraphNode } from './memory-graph';
import { HubFace } from './net-stage';
import { closeMemoryPanel } from './panel-steps';
import { memoryTypeLabel } from './records';
import { hubLeadText } from './use-memory-graph';

export function HubPanel({ node, view, near, back }: NodePanelProps & { node: HubGraphNode }) {
  const name = view.hubName(node.hub);
  // `back` is an empty object if there is no earlier step, so spreading it adds no back button
  // props. Rows of memories name their type below the title; a neighbouring hub gets an empty
  // second line.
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
