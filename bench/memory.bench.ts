/*
 * Compares two parts of the memory area with alternatives, directly in this process and without a
 * browser. The first part steps a force layout of the same nodes and links in our `Simulation` and
 * in ngraph. The second finds the names of entries in texts, with `nameFinder` and with one
 * regular expression per name. The data is built once when the module loads, and both sides use
 * it.
 */
import createLayout from 'ngraph.forcelayout';
import createGraph from 'ngraph.graph';
import { nameFinder } from '@/areas/memory/mentions';
import { type NetEdge, newHub, newMemory } from '@/areas/memory/net/net-node';
import { Simulation } from '@/areas/memory/net/simulation';
import type { MemoryEntry } from '@/lib/records/memories';
import { compare, timed } from './compare';

const NODES = 1000;
const HUBS = 6;
const STEPS = 20;
const ENTRIES = 1500;

const memory = { description: '', content: '' } as MemoryEntry;
const hubs = Array.from({ length: HUBS }, (_, i) =>
  newHub({ id: `h:${i}`, kind: 'hub', hub: { id: `${i}`, kind: 'agent' } }, i, HUBS, 0),
);
const memories = Array.from({ length: NODES - HUBS }, (_, i) =>
  newMemory({ id: `m:${i}`, kind: 'memory', by: `${i % HUBS}`, memory }, hubs[i % HUBS], 0),
);
/**
 * Each memory has a link to its hub and one to another memory: 0 to 5, 1 to 66. The filter drops
 * links from a node to itself. With 994 memories there are none, because `i * 60 + 5` is odd and
 * can't be a multiple of 994.
 */
const edges = [
  ...memories.map((a, i): NetEdge => ({ a, b: hubs[i % HUBS]!, kind: 'by', weight: 1 })),
  ...memories.map(
    (a, i): NetEdge => ({ a, b: memories[(i * 61 + 5) % memories.length]!, kind: 'similar', weight: 0.7 }),
  ),
].filter(({ a, b }) => a !== b);

function ours() {
  const simulation = new Simulation();
  simulation.load([...hubs, ...memories], edges);
  simulation.alpha = 1;
  return simulation;
}

function peer() {
  const graph = createGraph();
  for (const { id } of [...hubs, ...memories]) graph.addNode(id);
  for (const { a, b } of edges) graph.addLink(a.id, b.id);
  return createLayout(graph, { dimensions: 3 });
}

/**
 * Base 36 makes some names the start of others, such as `eintrag-1` and `eintrag-10`, so a plain
 * substring search would count too much.
 */
const words = Array.from({ length: ENTRIES }, (_, n) => `eintrag-${n.toString(36)}`);
const texts = words.map(
  (_, n) =>
    `Der Laden schließt um sechs, siehe ${words[(n * 7) % ENTRIES]}. Danach ist nur noch das Lager besetzt, und wer ` +
    `etwas abholen möchte, meldet sich vorher bei ${words[(n * 13) % ENTRIES]} an.`,
);

function onePatternPerName(): number {
  // The groups on both sides demand a character that is neither letter nor digit, or the edge of
  // the text.
  const patterns = words.map((word) => new RegExp(`(^|[^\\p{L}\\p{N}])${word}($|[^\\p{L}\\p{N}])`, 'iu'));
  return texts.reduce((sum, text) => sum + patterns.filter((pattern) => pattern.test(text)).length, 0);
}

export default async function memoryBench(): Promise<void> {
  // Both nets are built before the timing and keep their state between rounds, so each round
  // continues where the last one stopped.
  const [simulation, layout] = [ours(), peer()];
  await compare({
    name: `${STEPS} steps of a net of ${NODES}`,
    ours: timed(() => {
      for (let step = 0; step < STEPS; step++) simulation.step();
    }),
    peer: timed(() => {
      for (let step = 0; step < STEPS; step++) layout.step();
    }),
    peerName: 'ngraph',
  });
  await compare({
    name: `mentions among ${ENTRIES} entries`,
    ours: timed(() => {
      // The finder is built within the measured time, just as the peer builds its 1500 patterns in
      // each round.
      const find = nameFinder(words.map((word, n) => [word, n] as const));
      return texts.reduce((sum, text) => sum + find(text).size, 0);
    }),
    peer: timed(onePatternPerName),
    peerName: 'one pattern per name',
    rounds: 5,
  });
}
