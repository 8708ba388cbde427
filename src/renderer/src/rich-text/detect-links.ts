import { bareHost, LATIN, QUOTES, safeHref, trimLinkTail } from './links';

interface LinkMatch {
  index: number;
  /** The address as written, without the punctuation after it. */
  text: string;
  href: string;
}

/** Matches a character of an address, which ends at white space, quotes and angle brackets. */
const IN_ADDRESS = `[^\\s<>"'\`${QUOTES}]`;
/** Matches an address with its scheme, or a run of characters that may contain a host. */
const START = new RegExp(`https?://${IN_ADDRESS}+|[a-z0-9][a-z0-9.-]*`, 'gi');
const SCHEME_REST = new RegExp(`://${IN_ADDRESS}+`, 'y');
const AFTER_HOST = new RegExp(`(?::\\d{2,5})?(?:[/?#]${IN_ADDRESS}*)?`, 'y');

/**
 * Returns start and end of the first host in a run of host characters. It works label by label, because a regular
 * expression would take quadratic time on a long run.
 */
function hostIn(run: string): [start: number, end: number] | null {
  const labels = run.split('.');
  let offset = 0;
  let start = -1;
  let end = -1;
  for (const [i, label] of labels.entries()) {
    const tld = start < 0 ? null : /^[a-z]{2,24}/i.exec(label);
    if (tld) end = offset + tld[0].length;
    const closed = /[a-z0-9]$/i.test(label) && i < labels.length - 1;
    if (!closed || label.startsWith('-')) {
      if (end >= 0) break;
      start = -1;
    }
    if (closed && start < 0) start = offset + label.search(/[a-z0-9]/i);
    offset += label.length + 1;
  }
  return end < 0 ? null : [start, end];
}

/**
 * Matches a letter next to an address that shows that the address is incomplete, such as "hne.de" in "müller-söhne.de".
 * Letters of other scripts may touch an address, because some scripts have no spaces.
 */
const LATIN_LETTER = new RegExp(`[${LATIN}]`, 'u');

function accept(text: string, index: number, end: number): LinkMatch | null {
  if (index > 0 && /[\w\\@/.#:-]/.test(text[index - 1] as string)) return null;
  if (LATIN_LETTER.test(`${text[index - 1] ?? ''}${text[end] ?? ''}`)) return null;
  const written = trimLinkTail(text.slice(index, end));
  if (!written) return null;
  if (/^https?:\/\//i.test(written)) {
    const href = safeHref(written);
    return href ? { index, text: written, href } : null;
  }
  // This is the start of an email address with a dot before the "@".
  if (text[end] === '@') return null;
  const bare = bareHost(written);
  if (!bare?.passes || bare.host !== bare.host.toLowerCase()) return null;
  const href = safeHref(`https://${written}`);
  return href ? { index, text: written, href } : null;
}

function endOf(pattern: RegExp, text: string, from: number): number {
  pattern.lastIndex = from;
  const match = pattern.exec(text);
  return match ? from + match[0].length : from;
}

/** Returns the addresses in a plain text. A rejected match isn't searched for shorter addresses. */
export function detectLinks(text: string): LinkMatch[] {
  if (!text.includes('.') && !text.includes('://')) return [];
  const found: LinkMatch[] = [];
  START.lastIndex = 0;
  for (let match = START.exec(text); match; match = START.exec(text)) {
    let index = match.index;
    let end = index + match[0].length;
    if (!match[0].includes('://')) {
      const host = hostIn(match[0]);
      if (host) {
        end = endOf(AFTER_HOST, text, index + host[1]);
        index += host[0];
      } else if (/https?$/i.test(match[0])) {
        // A scheme right after other letters doesn't begin a link, so the whole address is skipped.
        START.lastIndex = endOf(SCHEME_REST, text, end);
        continue;
      } else continue;
    }
    const link = accept(text, index, end);
    if (link) found.push(link);
    START.lastIndex = end;
  }
  return found;
}
