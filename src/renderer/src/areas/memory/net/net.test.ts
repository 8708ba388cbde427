/*
 * Runs made-up memories through the graph builder into a layout, steps it until it stops settling,
 * and then checks the positions of the nodes. The same settled nodes are used to test how the
 * camera zooms. Positions are compared between separate runs, so the layout must not depend on
 * anything random.
 */
import { expect, test } from 'vitest';
import type { MemoryEntry } from '@/lib/records/memories';
import { buildMemoryGraph } from '../memory-graph';
import { Camera } from './camera';
import { Layout } from './layout';
import { unitHash } from './maths';

/**
 * Entries 0, 3, 6 and so on get the origin `chat` and the others `user`, so two entries are enough
 * to have both origins.
 */
const memories = (count: number) =>
  Array.from(
    { length: count },
    (_, n) =>
      ({
        id: `${n}`,
        name: `m${n}`,
        description: '',
        content: '',
        origin: { type: n % 3 ? 'user' : 'chat' },
      }) as MemoryEntry,
  );
const graphOf = (count: number) => buildMemoryGraph(memories(count), [], { agentIds: new Set() });

function settled(count: number) {
  const layout = new Layout(() => undefined);
  layout.build(graphOf(count), 0);
  while (layout.isSettling) layout.settle(1000);
  return layout;
}

test('the hash of a text is the same on every device', () => {
  expect([unitHash('abc'), unitHash('')]).toEqual([0.20331, 0.36261]);
});

test('memories do not overlap in the settled net, and the layout is the same each time', () => {
  const { nodes } = settled(60);
  for (const [i, a] of nodes.entries()) {
    for (const b of nodes.slice(i + 1)) {
      expect(Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z)).toBeGreaterThan(a.r + b.r);
    }
  }
  const places = (layout: Layout) => layout.nodes.map(({ x, y, z }) => [x, y, z]);
  expect(places(settled(60))).toEqual(places(settled(60)));
});

test('existing nodes keep their positions when others are added or removed', () => {
  const layout = settled(20);
  const before = new Map(layout.nodes.map(({ id, x }) => [id, x]));
  const { added, changed } = layout.merge(graphOf(21), 0);
  // Memory 20 has the origin `user` (20 % 3 is 2), which is already present, so no new hub is
  // expected beside it.
  expect([added.map(({ id }) => id), changed]).toEqual([['m:20'], []]);
  for (const { id, x } of layout.nodes) if (id !== 'm:20') expect(x).toBe(before.get(id));
  layout.merge(graphOf(3), 0);
  // Memories 0 to 2 remain, with one hub for each of their two origins: 3 + 2 = 5.
  expect(layout.nodes.length).toBe(5);
});

test('zooming keeps the node under the pointer in its place, and stops at a limit', () => {
  const camera = new Camera();
  camera.width = 800;
  camera.height = 600;
  const { nodes } = settled(10);
  const node = nodes[3]!;
  camera.project(nodes);
  const [x, y] = [node.px, node.py];
  camera.zoomAt(x, y, 2);
  // `px` and `py` hold the latest projection, so the new view shows in them only after projecting
  // again.
  camera.project(nodes);
  expect([node.px, node.py]).toEqual([expect.closeTo(x, 6), expect.closeTo(y, 6)]);
  camera.zoomAt(0, 0, 100);
  expect(camera.view.k).toBe(3.2);
});
