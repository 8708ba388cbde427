/*
 * Chooses what the side panel shows for a node id: a hub, a memory, a loading state or an error.
 * It reads the memories from the shared store, builds the graph view from them and looks up the id
 * there. An effect starts the load and closes the panel if the id leads nowhere. Hub and memory
 * panels get the same view, neighbours and way back.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { SectionError } from '@/ui/section-states';
import { type NodePanelProps, titleOf } from './connections';
import { EntryPanel } from './entry-panel';
import { HubPanel } from './hub-panel';
import { type MemoryGraphNode, memoryNeighbours } from './memory-graph';
import { reloadMemories, resetMemoryStore, useMemoryStore } from './memory-store';
import { closeMemoryPanel, goBack, stepBefore } from './panel-steps';
import { useMemoryGraph } from './use-memory-graph';
import '@/agents/memories/texts';
import './memory.css';
/** Shows a hub or a memory in the side panel. */
export function MemoryEntryPanel({ id }: { id: string }) {
  const { list, links, err, mode } = useMemoryStore();
  const view = useMemoryGraph(list, links);
  const memoryOpen = useStore((state) => state.memoryOpen);
  // The whole node and not just its id, as there would be nothing to display once the view has
  // lost it.
  const [edited, setEdited] = useState<MemoryGraphNode | null>(null);
  // If an agent deletes the entry that the person is editing, the panel stays until the form is closed.
  const node = view.nodeById.get(id) ?? (edited?.id === id ? edited : undefined);
  const from = stepBefore(id);

  // A null list has yet to be loaded. With a list but no node there is nothing to show, so the
  // panel closes, except after an error, when it has to stay for the retry button. A node kept for
  // editing counts as present here.
  useEffect(() => {
    if (list === null) void reloadMemories();
    else if (!node && err === null) closeMemoryPanel();
  }, [list, node, err]);

  if (!node)
    return (
      <AreaDetailPanel
        label={translate('armem.entry')}
        crumb={err === null ? <Skeleton w={80} /> : translate('armem.entry')}
        onClose={closeMemoryPanel}
      >
        {err === null ? (
          <div className="mem-panel-loading">
            <Skeleton w="60%" h={16} />
            <Skeleton w="90%" />
            <Skeleton w="80%" />
            <Skeleton w="70%" />
          </div>
        ) : (
          // After the reset, the effect above loads the memories again.
          <SectionError error={err} title={translate('memory.loadFailed')} onRetry={resetMemoryStore} />
        )}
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
  // Editing depends on the id: if `edited` still holds `m:a` while the panel shows `m:b`, the form
  // stays shut.
  return (
    <EntryPanel
      {...shared}
      node={node}
      list={list ?? []}
      canShowInNet={memoryOpen && mode === 'list'}
      editing={edited?.id === id}
      onEdit={(on) => setEdited(on ? node : null)}
    />
  );
}
