/** A replacement of the text from `start` to `end` by `insert`. */
interface TextChange {
  start: number;
  end: number;
  insert: string;
}

/**
 * Returns the change that turns the text `last` into `next`. The unchanged end starts at `until` or later, since the
 * text before that in `next` may be new even if it looks the same.
 */
export function changeBetween(last: string, next: string, until = 0): TextChange {
  const most = Math.min(last.length, next.length);
  const mostTail = Math.min(most, next.length - until);
  let tail = 0;
  while (tail < mostTail && last.at(-1 - tail) === next.at(-1 - tail)) tail += 1;
  let start = 0;
  while (start < most - tail && last[start] === next[start]) start += 1;
  return { start, end: last.length - tail, insert: next.slice(start, next.length - tail) };
}
