/*
 * Connects React to the net, an object that draws on two canvases and is driven by method calls.
 * The net is created once after mounting, and separate effects then pass on changes of graph,
 * filter, search, selection and highlight. In the other direction, its callbacks report selection,
 * hovering and the first drawing. The faces of the sources are ordinary elements between the
 * canvases, marked with the node id of their hub.
 */
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { isPanelFloating } from '@/store/place/floating-panel';
import { getState } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { HumanAvatar } from '@/ui/human-avatar';
import { useHumansIndex } from '@/ui/people';
import { MemoryLegend } from './memory-glyph';
import type { GraphNode, MemoryHub } from './memory-graph';
import { hubNodeId, memoryNodeId } from './memory-graph';
import { MemoryLoading } from './memory-loading';
import { createMemoryNet, type MemoryNet } from './net/memory-net';
import { memoryMatchesQuery, memoryTitle } from './records';
import { hubLeadText, type MemoryGraphView } from './use-memory-graph';

/**
 * Zooming in multiplies by 1.3 and zooming out by 1 / 1.3, so one step each way returns to the
 * same scale.
 */
const ZOOM_STEP = 1.3;
const KEY_STEP_PX = 40;
const PADS = { l: 48, r: 48, t: 40, b: 40 };
/**
 * Used when the style property with the panel width is missing or can't be read as a number.
 */
const PANEL_PX = 360;
/** How long a saved entry needs to appear in the net. The ring that highlights it starts after that. */
const PULSE_AFTER_MS = 120;

/**
 * Movement in pixels as x and y, with y growing downwards.
 */
const ARROWS: Record<string, readonly [number, number]> = {
  ArrowLeft: [-KEY_STEP_PX, 0],
  ArrowRight: [KEY_STEP_PX, 0],
  ArrowUp: [0, -KEY_STEP_PX],
  ArrowDown: [0, KEY_STEP_PX],
};

/**
 * Returns the margins of the net. They include the legend and a panel over the net, so that the view is centred in the
 * rest.
 */
function padsOf(host: HTMLElement): typeof PADS {
  // Measured at each call, as the legend changes between a compact and a full form. Without a
  // legend, it adds 0.
  const legend = host.parentElement?.querySelector<HTMLElement>('.mem-legend')?.offsetHeight ?? 0;
  const pads = { ...PADS, b: PADS.b + legend };
  if (!isPanelFloating() || getState().areaPanel === null) return pads;
  const width = Number.parseFloat(getComputedStyle(host).getPropertyValue('--panel-w')) || PANEL_PX;
  // With a legend of 30 pixels and a floating panel of 360, the margins are 48 left, 408 right, 40
  // top and 70 bottom.
  return { ...pads, r: pads.r + width };
}

interface HubFaceProps {
  hub: MemoryHub;
  name: string;
  size: number;
  active?: boolean;
  still?: boolean;
}

export function HubFace({ hub, name, size, active, still }: HubFaceProps) {
  const { me } = useHumansIndex();
  // Only the two kinds drawn as an agent avatar take a mood. The other faces look the same whether
  // active or not.
  const mood = active ? 'thinking' : undefined;
  if (hub.kind === 'agent')
    return <AgentAvatar agentId={hub.agentId} size={size} mood={mood} still={still} />;
  if (hub.kind === 'zavi') return <AgentAvatar brand size={size} mood={mood} still={still} />;
  if (hub.kind === 'you') return <HumanAvatar human={me} name={name} size={size} />;
  // What remains is "members" and "other", which have no avatar. Above 24 pixels they get the
  // larger icon, so a face of 46 has one of 20.
  return (
    <span className="mem-other" style={{ width: size, height: size }}>
      <Icon name={hub.kind === 'members' ? 'users' : 'history'} size={size > 24 ? 20 : 14} />
    </span>
  );
}

/** Returns the size of a face in pixels. Mascots are slightly larger, as they don't fill their square. */
const faceSize = ({ kind }: MemoryHub): number => (kind === 'agent' || kind === 'zavi' ? 50 : 46);

interface Hover {
  id: string;
  x: number;
  y: number;
}

function HoverTip({ hover, view }: { hover: Hover; view: MemoryGraphView }) {
  // The node may have left the graph while the pointer still rests on its place.
  const node = view.nodeById.get(hover.id);
  if (!node) return null;
  const [title, text] =
    node.kind === 'hub'
      ? [view.hubName(node.hub), hubLeadText(node.hub, view.hubName(node.hub))]
      : [memoryTitle(node.memory), node.memory.description];
  // The tip sits beside the pointer and keeps 8 pixels from the left edge: x = 100 gives 114,
  // while x = -10 gives 8 instead of 4.
  return (
    <div className="mem-tip" style={{ left: Math.max(8, hover.x + 14), top: hover.y + 16 }}>
      <b>{title}</b> {text}
    </div>
  );
}

interface NetStageProps {
  view: MemoryGraphView;
  total: number;
  selectedId: string | null;
  onSelect: (nodeId: string | null) => void;
  shows: (node: GraphNode) => boolean;
  query: string;
  compact: boolean;
  /** A newly saved entry to highlight with a ring. */
  pulse: MemoryEntry | null;
  /**
   * Called once the ring has been requested. The owner should then clear "pulse", or a net mounted
   * later would show the ring again.
   */
  onPulsed: () => void;
}

/** Shows the net of memories, with the faces of their sources and the controls. */
export function NetStage(props: NetStageProps) {
  const { view, total, selectedId, onSelect, shows, query, compact, pulse, onPulsed } = props;
  const { graph, nodeById, hubs, colors, hubName } = view;
  const host = useRef<HTMLDivElement>(null);
  const net = useRef<MemoryNet>(undefined);
  const [hover, setHover] = useState<Hover | null>(null);
  // Stays true after the first drawing, so the loading state doesn't return when the graph
  // changes.
  const [drawn, setDrawn] = useState(false);

  // The net is created only once, so its callbacks read the latest values from here.
  const latest = useRef({ colors, onSelect, onPulsed });
  latest.current = { colors, onSelect, onPulsed };
  // Holds the graph that the net was last given, starting with the one it is created from.
  const first = useRef(graph);
  // Must stay the first of these effects. React runs them in order, and the later ones need the
  // net in its ref when they first run.
  useEffect(() => {
    const made = createMemoryNet(host.current!, first.current, {
      colorOf: (hubId) => latest.current.colors.get(hubId),
      onSelect: (nodeId) => latest.current.onSelect(nodeId),
      // The net reports no id or no position when nothing is under the pointer, and both cases
      // hide the tip.
      onHover: (id, at) => setHover(id && at ? { id, ...at } : null),
      onDrawn: () => setDrawn(true),
    });
    // Passes a function, not fixed margins, since the legend and the panel change during the life
    // of the net.
    made.setPad(() => padsOf(host.current!));
    net.current = made;
    return () => made.destroy();
  }, []);

  useEffect(() => {
    // Skipped after mounting, when the net already has this graph. It runs before the selection
    // effect, so a node that arrives together with its selection is known by then.
    if (graph !== first.current) net.current?.update(graph);
    first.current = graph;
  }, [graph]);
  useEffect(() => net.current?.setFilter(shows), [shows]);
  useEffect(() => {
    const finds = (node: GraphNode) => node.kind === 'memory' && memoryMatchesQuery(node.memory, query);
    // Null stands for no search, which differs from a search that matches nothing.
    net.current?.setQuery(query ? finds : null);
  }, [query]);
  useEffect(() => {
    // The panel can name an entry that isn't in the graph, for instance before a reload has
    // brought it. Depending on nodeById applies the selection once the node exists.
    net.current?.select(selectedId && nodeById.has(selectedId) ? selectedId : null);
  }, [selectedId, nodeById]);
  useEffect(() => {
    if (!pulse) return;
    const timer = setTimeout(() => {
      net.current?.pulse(memoryNodeId(pulse.id));
      // Read through the ref, so a new callback from the parent doesn't restart the timer.
      latest.current.onPulsed();
    }, PULSE_AFTER_MS);
    // Cancels the ring if the net goes away or another entry follows within the 120 ms.
    return () => clearTimeout(timer);
  }, [pulse]);

  const onKeyDown = (event: KeyboardEvent) => {
    // Leaves shortcuts such as the browser's own zoom alone. Shift is let through because many
    // keyboards need it for "+", and dragBy receives it as its last argument.
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const arrow = ARROWS[event.key];
    if (arrow) net.current?.dragBy(...arrow, event.shiftKey);
    else if (event.key === '+') net.current?.zoomBy(ZOOM_STEP);
    else if (event.key === '-') net.current?.zoomBy(1 / ZOOM_STEP);
    else return;
    // Reached just for handled keys, so arrows move the net without scrolling the page, and Tab
    // keeps working.
    event.preventDefault();
  };

  const selected = selectedId ? nodeById.get(selectedId) : undefined;
  // The bare hub id, for a selected source as well as for the source of a selected memory. It is
  // compared with hub.id below to mark the active face.
  const activeHub = selected && (selected.kind === 'hub' ? selected.hub.id : selected.by);
  const fit = () => {
    onSelect(null);
    // Wait until the selection is cleared. Otherwise, the view would stay at the selected node.
    setTimeout(() => net.current?.fit());
  };
  // A selection makes the legend compact and hides the hover tip. The loading state lies beside
  // the net and doesn't replace it, as the net needs its element in order to draw.
  return (
    <div className="mem-stage">
      <div
        ref={host}
        className="mem-net"
        role="img"
        aria-label={translate('memory.net.label', { n: total })}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys turn the net
        tabIndex={0}
        onKeyDown={onKeyDown}
      >
        <canvas data-net-back />
        <div data-net-hubs>
          {hubs.map((hub) => (
            <div key={hub.id} className="mem-hub" data-hub={hubNodeId(hub.id)} data-kind={hub.kind}>
              <span className="mem-hub-face">
                <HubFace hub={hub} name={hubName(hub)} size={faceSize(hub)} active={hub.id === activeHub} />
              </span>
              <span className="mem-hub-name">{hubName(hub)}</span>
            </div>
          ))}
        </div>
        <canvas data-net-front />
      </div>
      {!drawn && <MemoryLoading />}
      <MemoryLegend compact={compact || selected !== undefined} />
      <div className="mem-zoom">
        <IconButton
          icon="minus"
          size="sm"
          label={translate('memory.net.zoomOut')}
          onClick={() => net.current?.zoomBy(1 / ZOOM_STEP)}
        />
        <IconButton icon="expand" size="sm" label={translate('memory.net.fit')} onClick={fit} />
        <IconButton
          icon="plus"
          size="sm"
          label={translate('memory.net.zoomIn')}
          onClick={() => net.current?.zoomBy(ZOOM_STEP)}
        />
        <IconButton
          icon="info"
          size="sm"
          label={translate('armem.netHelp')}
          tip={translate('memory.net.hint')}
        />
      </div>
      {hover && !selected && <HoverTip hover={hover} view={view} />}
    </div>
  );
}
