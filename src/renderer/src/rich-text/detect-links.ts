import { bareHost, LATIN, QUOTES, safeHref, trimLinkTail } from './links';

interface LinkMatch {
  index: number;
  /** As written, without the punctuation behind it. */
  text: string;
  href: string;
}

/** Blanks, quotes and angle brackets end an address. */
const IN_ADDRESS = `[^\\s<>"'\`${QUOTES}]`;
/** An address with its scheme, or a run of characters that a host may consist of. */
const START = new RegExp(`https?://${IN_ADDRESS}+|[a-z0-9][a-z0-9.-]*`, 'gi');
const SCHEME_REST = new RegExp(`://${IN_ADDRESS}+`, 'y');
const AFTER_HOST = new RegExp(`(?::\\d{2,5})?(?:[/?#]${IN_ADDRESS}*)?`, 'y');

/**
 * Start and end of the first host in a run of host characters. Works label by label, since a pattern that
 * tries every start anew takes quadratic time on a long run.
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

/** Of "müller-söhne.de", "hne.de" is somebody else's. Scripts without blanks may touch an address. */
const GOES_ON = new RegExp(`[${LATIN}]`, 'u');

function accept(text: string, index: number, end: number): LinkMatch | null {
  if (index > 0 && /[\w\\@/.#:-]/.test(text[index - 1] as string)) return null;
  if (GOES_ON.test(`${text[index - 1] ?? ''}${text[end] ?? ''}`)) return null;
  const written = trimLinkTail(text.slice(index, end));
  if (!written) return null;
  if (/^https?:\/\//i.test(written)) {
    const href = safeHref(written);
    return href ? { index, text: written, href } : null;
  }
  // The start of an e-mail address whose local part holds a dot.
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

/** The addresses that stand in a plain text; what was refused once is not searched for smaller ones. */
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
        // A scheme glued to a word can't be a link; its address is passed over whole.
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
