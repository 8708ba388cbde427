import type { NumberedLine } from '@shared/bolm-bridge';
import type { KnownText } from './known-texts';
import { hasWindowsEnds, visibleLines } from './visible';

/** Stands before what is taken away. In a line itself it is written as a number, so nothing new looks deleted. */
const GONE = '⌫';

/** Further apart, both texts count as different up to their end. */
const FARTHEST = 1000;

/**
 * What a new text takes away, by the numbers that its lines had, and what it adds, by those that they get. Undefined
 * when the text itself is shorter. Agents see what a card says: of a person's own text it tells only how much goes.
 */
export function changeOf({ text: before, isRead }: KnownText, after: string): NumberedLine[] | undefined {
  const [old, now] = linesOf(before, after);
  const change: NumberedLine[] = [];
  const note = (lines: string[], first: number, mark = '') => {
    if (!lines.length) return;
    if (mark && !isRead) {
      change.push([first + 1, lines.length > 1 ? `${GONE}×${lines.length}` : GONE]);
      return;
    }
    for (const [number, text] of visibleLines(lines.join('\n'), first + 1))
      change.push([number, mark + text.replaceAll(GONE, '\\u{232B}')]);
  };
  let [at, to] = [0, 0];
  while (at < old.length || to < now.length) {
    const [gone, added] = untilAlike(old, now, at, to);
    note(old.slice(at, at + gone), at, `${GONE} `);
    note(now.slice(to, to + added), to);
    at += gone + 1;
    to += added + 1;
  }
  const length = change.reduce((sum, [, text]) => sum + text.length, 0);
  return length > after.length ? undefined : change;
}

/** Ends of lines are no change where both texts have those of Windows throughout. */
function linesOf(...texts: [string, string]): [string[], string[]] {
  const end = texts.every(hasWindowsEnds) ? '\r\n' : '\n';
  return [texts[0].split(end), texts[1].split(end)];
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
