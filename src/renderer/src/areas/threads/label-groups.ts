import type { LabelInfo } from '@/lib/records/messages';
import { compareLabelStats, dedupeLabels } from './label-stats';
import { joinedLabelKey, labelDigits, labelWords, stemmedLabelKey, stemWord } from './label-text';

export type LabelRelation = 'spelling' | 'plural' | 'typo' | 'words';

/** A lower number means a closer relation. */
const LABEL_RELATION_RANK: Record<LabelRelation, number> = {
  spelling: 0,
  plural: 1,
  typo: 2,
  words: 3,
};

/**
 * Returns how many letters have to be inserted, removed, replaced or swapped with their neighbour to turn one text into
 * the other. Returns `limit` + 1 if there are more than `limit`.
 */
export function boundedEditDistance(a: string, b: string, limit = 3): number {
  if (a === b) return 0;
  if (Math.abs(a.length - b.length) > limit) return limit + 1;
  let before: number[] = [];
  let last = Array.from({ length: b.length + 1 }, (_, column) => column);
  for (let row = 1; row <= a.length; row++) {
    const current = [row];
    for (let column = 1; column <= b.length; column++) {
      const same = a[row - 1] === b[column - 1];
      let cost = Math.min(last[column]! + 1, current[column - 1]! + 1, last[column - 1]! + (same ? 0 : 1));
      if (row > 1 && column > 1 && a[row - 1] === b[column - 2] && a[row - 2] === b[column - 1]) {
        cost = Math.min(cost, before[column - 2]! + 1);
      }
      current.push(cost);
    }
    if (Math.min(...current) > limit) return limit + 1;
    before = last;
    last = current;
  }
  return Math.min(last[b.length]!, limit + 1);
}

/** The facts about a label that comparisons need. Computed once, since every pair of labels is compared. */
interface LabelFacts {
  digits: string;
  joined: string;
  stems: string[];
  stemmed: string;
}

const factsOf = (label: string): LabelFacts => ({
  digits: labelDigits(label),
  joined: joinedLabelKey(label),
  stems: labelWords(label).map(stemWord),
  stemmed: stemmedLabelKey(label),
});

function isTypo(shorter: string, longer: string): boolean {
  if (shorter.length < 5) return false;
  return boundedEditDistance(shorter, longer, 2) <= (longer.length >= 9 ? 2 : 1);
}

function sharesWords(a: string[], b: string[]): boolean {
  const [short, long] = b.length < a.length ? [b, a] : [a, b];
  return long.length <= short.length + 1 && short.every((word) => word.length >= 4 && long.includes(word));
}

function relationOf(a: LabelFacts, b: LabelFacts): LabelRelation | null {
  // Labels without any word can't be compared.
  if (a.digits !== b.digits || !a.joined || !b.joined) return null;
  if (a.joined === b.joined) return 'spelling';
  if (a.stemmed === b.stemmed) return 'plural';
  const [shorter, longer] =
    b.stemmed.length < a.stemmed.length ? [b.stemmed, a.stemmed] : [a.stemmed, b.stemmed];
  if (isTypo(shorter, longer)) return 'typo';
  const beginning = shorter.length >= 3 && longer.startsWith(shorter) && shorter.length * 2 >= longer.length;
  return beginning || sharesWords(a.stems, b.stems) ? 'words' : null;
}

/** Returns how two labels are related if they seem to mean the same, otherwise null. */
export const labelRelation = (a: string, b: string): LabelRelation | null =>
  relationOf(factsOf(a), factsOf(b));

interface LabelGroupMember extends LabelInfo {
  /** How the label is related to the target; null for the target itself. */
  reason: LabelRelation | null;
}

/** A suggestion to merge labels. */
export interface LabelGroup {
  /** The label that remains after merging. */
  target: string;
  /** The target first. */
  members: LabelGroupMember[];
  /** The closest relation in the group. */
  reason: LabelRelation;
  /** The number of messages with any of the labels. */
  count: number;
}

/** Groups the positions of a list into sets (union-find). The lowest position in a set is its root. */
class Sets {
  private readonly parents: number[];

  constructor(size: number) {
    this.parents = Array.from({ length: size }, (_, index) => index);
  }

  root(index: number): number {
    let root = index;
    while (this.parents[root] !== root) root = this.parents[root]!;
    for (let at = index; at !== root; ) {
      const next = this.parents[at]!;
      this.parents[at] = root;
      at = next;
    }
    return root;
  }

  join(a: number, b: number): void {
    const [low, high] = [this.root(a), this.root(b)].sort((x, y) => x - y) as [number, number];
    this.parents[high] = low;
  }
}

/** Joins labels that only share words, unless one fits several groups. Closer relations must be joined before. */
function joinByWords(sets: Sets, pairs: [number, number][]): void {
  const groups = new Map<number, Set<number>>();
  const note = (label: number, group: number) =>
    groups.set(label, (groups.get(label) ?? new Set()).add(group));
  const apart = pairs.filter(([a, b]) => sets.root(a) !== sets.root(b));
  for (const [a, b] of apart) {
    note(a, sets.root(b));
    note(b, sets.root(a));
  }
  for (const [a, b] of apart) {
    if (groups.get(a)?.size === 1 && groups.get(b)?.size === 1) sets.join(a, b);
  }
}

function groupOf(labels: LabelInfo[]): LabelGroup {
  const sorted = labels.toSorted(compareLabelStats);
  const target = sorted[0]!.label;
  const members = sorted.map((info, index) => ({
    ...info,
    reason: index === 0 ? null : (labelRelation(target, info.label) ?? 'words'),
  }));
  const reason = members.reduce<LabelRelation>(
    (closest, member) =>
      member.reason && LABEL_RELATION_RANK[member.reason] < LABEL_RELATION_RANK[closest]
        ? member.reason
        : closest,
    'words',
  );
  return { target, members, reason, count: members.reduce((sum, member) => sum + member.count, 0) };
}

/** Groups labels that seem to mean the same. */
export function clusterLabels(infos: LabelInfo[]): LabelGroup[] {
  const labels = dedupeLabels(infos);
  const facts = labels.map((info) => factsOf(info.label));
  const sets = new Sets(labels.length);
  const byWords: [number, number][] = [];
  for (let i = 0; i < labels.length; i++) {
    for (let j = i + 1; j < labels.length; j++) {
      const relation = relationOf(facts[i]!, facts[j]!);
      if (relation === 'words') byWords.push([i, j]);
      else if (relation) sets.join(i, j);
    }
  }
  joinByWords(sets, byWords);
  const groups = new Map<number, LabelInfo[]>();
  labels.forEach((info, index) => {
    const root = sets.root(index);
    groups.set(root, [...(groups.get(root) ?? []), info]);
  });
  return [...groups.values()]
    .filter((group) => group.length > 1)
    .map(groupOf)
    .sort(
      (a, b) => b.members.length - a.members.length || b.count - a.count || a.target.localeCompare(b.target),
    );
}

/** Returns a key for a suggestion, regardless of the order of its labels. */
export const labelGroupKey = (group: LabelGroup): string =>
  group.members
    .map((member) => member.label.toLowerCase())
    .sort()
    .join('\n');
