/** What a new text changes: one block, from the first line that differs to the last. */
export interface Change {
  /** The number of its first line, before as after. */
  first: number;
  /** How many lines it replaces. */
  before: number;
  after: number;
  text: string;
}

export function changeOf(before: string, after: string): Change {
  const [old, now] = [before.split('\n'), after.split('\n')];
  const most = Math.min(old.length, now.length);
  let start = 0;
  while (start < most && old[start] === now[start]) start++;
  let end = 0;
  while (end < most - start && old.at(-1 - end) === now.at(-1 - end)) end++;
  const lines = now.slice(start, now.length - end);
  return { first: start + 1, before: old.length - start - end, after: lines.length, text: lines.join('\n') };
}
