/*
 * Cleans, sorts, searches and words the usage figures of labels. Records pass through
 * `dedupeLabels` first when they are sorted, so the comparisons there work with finite counts and
 * one record per label. The comparators share the same three building blocks and differ in their
 * order. The search relies on the normalised forms from the label text helpers, so case, accents,
 * separators and common endings don't matter.
 */
import type { LabelInfo } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { foldLabel, joinedLabelKey, labelWords, stemWord } from './label-text';

export type LabelSort = 'count' | 'recent';

function labelLastUsed(info: LabelInfo): number {
  // A missing or unreadable date counts as 0, which sorts the label as the one unused for longest.
  // NaN would make the comparisons meaningless.
  const time = Date.parse(info.last_at ?? '');
  return Number.isFinite(time) ? time : 0;
}

const countOf = (value: unknown) => {
  const count = Number(value);
  return Number.isFinite(count) ? count : 0;
};

/** Merges the records of labels that differ only in case. The first spelling is kept. */
export function dedupeLabels(labels: LabelInfo[] | null | undefined): LabelInfo[] {
  const merged = new Map<string, LabelInfo>();
  for (const info of labels ?? []) {
    const label = typeof info.label === 'string' ? info.label.trim() : '';
    if (!label) continue;
    const key = label.toLowerCase();
    const first = merged.get(key);
    if (!first) {
      // The record is copied because the lines below add to it, and the caller's records must stay
      // as they are.
      merged.set(key, { ...info, label, count: countOf(info.count) });
      continue;
    }
    // `Bug` with 3 and `bug` with 2 become `Bug` with 5.
    first.count += countOf(info.count);
    // The thread count stays missing if no record has one, so that `labelUsageText` can fall back
    // to messages instead of showing zero threads.
    if (info.threads != null) first.threads = (first.threads ?? 0) + countOf(info.threads);
    if (labelLastUsed(info) > labelLastUsed(first)) first.last_at = info.last_at;
  }
  return [...merged.values()];
}

const byCount = (a: LabelInfo, b: LabelInfo) => b.count - a.count;
const byUse = (a: LabelInfo, b: LabelInfo) => labelLastUsed(b) - labelLastUsed(a);
const byText = (a: LabelInfo, b: LabelInfo) => a.label.localeCompare(b.label);

/** Sorts the label worth keeping first: the most used one, then the latest used, then the shortest. */
export const compareLabelStats = (a: LabelInfo, b: LabelInfo): number =>
  byCount(a, b) || byUse(a, b) || a.label.length - b.label.length || byText(a, b);

/**
 * Sorting in place is fine here, as `dedupeLabels` returns a new array. Ties end with the
 * alphabet, which keeps the order stable between loads.
 */
export const sortLabelStats = (labels: LabelInfo[] | null | undefined, sort: LabelSort): LabelInfo[] =>
  dedupeLabels(labels).sort((a, b) =>
    sort === 'recent'
      ? byUse(a, b) || byCount(a, b) || byText(a, b)
      : byCount(a, b) || byUse(a, b) || byText(a, b),
  );

/** Returns the labels that match the query. Those that begin with it come first. */
export function searchLabels<T extends { label: string }>(records: T[], query: string): T[] {
  const words = labelWords(query);
  const [first] = words;
  // A query that is empty or has nothing but separators matches everything, in the given order.
  if (first === undefined) return records;
  const front: T[] = [];
  const others: T[] = [];
  for (const record of records) {
    const folded = foldLabel(record.label);
    const joined = joinedLabelKey(record.label);
    const stems = labelWords(record.label).map(stemWord);
    // Every word of the query must match in one of three ways. `followup` finds `follow-up`
    // through the joined form, and `bugs` finds `Bug report` because both stems are `bug`.
    const matches = words.every(
      (word) =>
        folded.includes(word) ||
        joined.includes(word) ||
        stems.some((stem) => stem.startsWith(stemWord(word))),
    );
    if (!matches) continue;
    // Only the first word of the query decides whether a label goes to the front; both parts keep
    // the order of the input.
    const begins =
      folded.startsWith(first) || joined.startsWith(first) || stems[0]?.startsWith(stemWord(first));
    (begins ? front : others).push(record);
  }
  return [...front, ...others];
}

export const threadCountText = (n: number): string => translate('labels.threads', { n });

const messageCountText = (n: number) => translate('labels.messages', { n });

export const labelUsageText = (info: LabelInfo): string =>
  info.threads == null ? messageCountText(info.count) : threadCountText(info.threads);

export const labelWeight = (info: LabelInfo): number => info.threads ?? info.count;
