import type { NumberedLine } from '@shared/bolm-bridge';
import type { KnownText } from './known-texts';
import { GONE, hasWindowsEnds, visibleLines } from './visible';

/** Further apart, both texts count as different up to their end. */
const FARTHEST = 500;

/**
 * What a new text takes away, by the numbers that its lines had, and what it adds, by those that they get. Undefined
 * when the text itself is shorter. Agents see what a card says: of a person's own text it tells only how much goes.
 */
export function changeOf({ text, isRead }: KnownText, content: string): NumberedLine[] | undefined {
  const [old, now] = [linesOf(text), linesOf(content)];
  const change: NumberedLine[] = [];
  const tell = (lines: string[], first: number, mark = '') => {
    if (!lines.length) return;
    for (const [number, text] of visibleLines(lines.join('\n'), first + 1))
      change.push([number, mark + text]);
  };
  let [at, to, length] = [0, 0, 0];
  while (at < old.length || to < now.length) {
    const [gone, added] = untilAlike(old, now, at, to);
    const [before, after] = [old.slice(at, at + gone), now.slice(to, to + added)];
    for (const line of [before, after].flat()) length += line.length;
    if (length > content.length) return undefined;
    if (isRead) tell(before, at, `${GONE} `);
    else if (gone) change.push([at + 1, gone > 1 ? `${GONE}×${gone}` : GONE]);
    tell(after, to);
    at += gone + 1;
    to += added + 1;
  }
  return change;
}

const linesOf = (text: string): string[] => text.split(hasWindowsEnds(text) ? '\r\n' : '\n');

/** How the lines of a new text end, when all did otherwise before: that is said once. */
export function newEnds({ text }: KnownText, content: string): 'CRLF' | 'LF' | undefined {
  const isWindows = hasWindowsEnds(content);
  if (!content.includes('\n') || isWindows === hasWindowsEnds(text)) return undefined;
  return isWindows ? 'CRLF' : 'LF';
}

/** How many lines to pass in each text until both go on alike: one equal line alone may be any bracket. */
function untilAlike(old: string[], now: string[], at: number, to: number): [gone: number, added: number] {
  for (let both = 0; both <= FARTHEST; both++) {
    for (let gone = 0; gone <= both; gone++) {
      const [one, other] = [at + gone, to + both - gone];
      if (old[one] === now[other] && (!both || old[one + 1] === now[other + 1])) return [gone, both - gone];
    }
  }
  return [old.length - at, now.length - to];
}
