/*
 * Checks how memories and links turn into nodes and edges, and in which order the neighbours of a
 * node come back. The helpers fill in a complete entry from a few fields and print edges as short
 * text, so that an expected graph fits on a few lines. The cases go from the sources over the
 * mention rules to the contest between several relations of the same two memories.
 */
import { expect, test } from 'vitest';
import type { MemoryEntry, MemoryOrigin } from '@/lib/records/memories';
import { buildMemoryGraph, memoryNeighbours } from './memory-graph';

/**
 * The guide is also among the agents, so the first test covers that the guide check comes before
 * the lookup in agentIds.
 */
const context = { agentIds: new Set(['b', 'a', 'guide']), guideId: 'guide' };
const agent = (agent_id: string): MemoryOrigin => ({ type: 'agent', agent_id });

const memory = (id: string, more: Partial<MemoryEntry> = {}): MemoryEntry => ({
  id,
  name: id,
  type: 'project',
  description: '',
  content: '',
  confidence: 'confirmed',
  origin: { type: 'user' },
  updated_by: null,
  version: 1,
  revision_count: 0,
  ...more,
});

/**
 * Leaves out the edges to sources and cuts the two characters of the "m:" prefix, so an edge reads
 * like "plan mention notiz 1".
 */
const ties = (memories: MemoryEntry[], links: Parameters<typeof buildMemoryGraph>[1] = []) =>
  buildMemoryGraph(memories, links, context)
    .edges.filter(({ kind }) => kind !== 'by')
    .map(({ s, t, kind, weight }) => `${s.slice(2)} ${kind} ${t.slice(2)} ${weight}`);

test('each memory is connected with its source, and the sources are sorted', () => {
  const origins: (MemoryOrigin | null)[] = [
    null,
    agent('b'),
    agent('gone'),
    agent('guide'),
    agent('a'),
    { type: 'chat' },
    { type: 'user' },
  ];
  const { nodes, edges } = buildMemoryGraph(
    origins.map((origin, i) => memory(`${i}`, { origin })),
    [],
    context,
  );
  // The five sources come before the memories. Agents "b" and "a" were met in that order but are
  // sorted by id.
  expect(nodes.slice(0, 5).map(({ id }) => id)).toEqual(['h:you', 'h:zavi', 'h:a:a', 'h:a:b', 'h:other']);
  // Edges keep the order of the entries. An entry without an origin and one from the unknown agent
  // "gone" share "h:other".
  expect(edges.map(({ t }) => t)).toEqual([
    'h:other',
    'h:a:b',
    'h:other',
    'h:zavi',
    'h:a:a',
    'h:zavi',
    'h:you',
  ]);
});

test.each([
  ['Siehe PREISLISTE.', 'preisliste', true],
  ['preisliste-alt und mehr', 'preisliste', true],
  ['_preisliste_', 'preisliste', true],
  ['preislisten', 'preisliste', false],
  ['éspreisliste', 'preisliste', false],
  ['2preisliste', 'preisliste', false],
  ['Wir nutzen C++ (alt).', ' C++ (alt) ', true],
  ['Das Öl ölt die Ölmühle', 'ölmühle', true],
  ['bis zum Ende: 𝒳abcd', 'abcd', false],
  ['abc abc', 'abc', false],
])('“%s” mentions “%s”: %s', (content, name, expected) => {
  // The text entry comes first and the named one has no content, so an edge can only come from the
  // mention under test.
  expect(ties([memory('text', { content }), memory('named', { name })]).length > 0).toBe(expected);
});

test('two memories have one edge: a proposal, otherwise a mention, otherwise a link from the service', () => {
  const target = memory('plan', { content: 'mehr in notiz' });
  const list = [
    memory('wish', { name: 'plan-neu', proposal_for: 'PLAN', content: 'plan notiz' }),
    target,
    memory('notiz', { content: 'gehört zu plan' }),
    memory('rest'),
  ];
  const links = [
    { a: 'plan', b: 'wish', kind: 'linked' },
    { a: 'plan', b: 'notiz', kind: 'linked' },
    { a: 'rest', b: 'plan', kind: 'like', weight: Number.NaN },
    { a: 'plan', b: 'rest', kind: 'linked', weight: 0.9 },
    { a: 'rest', b: 'unknown', kind: 'linked' },
  ];
  // The mention of "notiz" in the proposal adds no edge. The NaN weight becomes 0.6, and the later
  // link with 0.9 is dropped because the pair is already taken.
  expect(ties(list, links)).toEqual([
    'wish proposal plan 1',
    'plan mention notiz 1',
    'rest similar plan 0.6',
  ]);
  const graph = buildMemoryGraph(list, links, context);
  expect(memoryNeighbours(graph, 'm:plan').map(({ id }) => id)).toEqual([
    'm:wish',
    'm:notiz',
    'm:rest',
    'h:you',
  ]);
});
