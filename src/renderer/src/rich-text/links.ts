import { getBridge } from '@/store/state';
import { AMBIGUOUS_TLDS, COMMON_TLDS } from './top-level-labels';

/** Latin letters and combining accents, for a character class. */
export const LATIN = '\\p{Script=Latin}\\u0300-\\u036f';

/** Quotation marks that people put around an address, and that no address contains. */
export const QUOTES = '„“”‘’«»‹›';

const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const BARE_HOST_FORM = new RegExp(`^((?:${LABEL}\\.)+([a-z]{2,24}))(?::\\d{2,5})?([/?#]\\S*)?$`, 'i');
const EMAIL_FORM = /^[a-z0-9._%+-]+@[a-z0-9-]+(?:\.[a-z0-9-]+)*\.[a-z]{2,}$/i;

function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

/** Returns the address if it may become a link, else null. */
export function safeHref(text: string): string | null {
  const url = parseUrl(text);
  if (url?.protocol === 'mailto:') return url.pathname ? text : null;
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') return null;
  return url.hostname.includes('.') || url.hostname === 'localhost' ? text : null;
}

function passesTldRule(host: string, tld: string, hasPath: boolean): boolean {
  // Version strings and numbered names, such as `v2.io`, stay text.
  if (
    host
      .split('.')
      .slice(0, -1)
      .some((label) => /^v?\d+$/i.test(label))
  )
    return false;
  const label = tld.toLowerCase();
  if (COMMON_TLDS.has(label)) return true;
  return /^www\./i.test(host) || (AMBIGUOUS_TLDS.has(label) && hasPath);
}

/** Parses a bare host with an optional port and path. `passes` says whether it may become a link. */
export function bareHost(text: string): { host: string; passes: boolean } | null {
  const match = BARE_HOST_FORM.exec(text);
  if (!match?.[1] || !match[2]) return null;
  return { host: match[1], passes: passesTldRule(match[1], match[2], (match[3]?.length ?? 0) > 1) };
}

const isLinkableBareHost = (text: string): boolean => bareHost(text)?.passes ?? false;

const count = (text: string, sign: string) => text.split(sign).length - 1;

/** Removes the sentence's punctuation from the end of an address. Brackets that belong to the address stay. */
export function trimLinkTail(text: string): string {
  let closing = { ')': count(text, ')') - count(text, '('), ']': count(text, ']') - count(text, '[') };
  let end = text.length;
  for (; end > 0; end--) {
    const last = text[end - 1] as string;
    if ('.,;:!?\'"*_~'.includes(last)) continue;
    if ((last !== ')' && last !== ']') || closing[last] <= 0) break;
    closing = { ...closing, [last]: closing[last] - 1 };
  }
  return text.slice(0, end);
}

export function normalizeHref(value: string | null | undefined): string | null {
  let text = value?.trim() ?? '';
  if (text.startsWith('<') && text.endsWith('>')) text = text.slice(1, -1).trim();
  if (!text || /\s/.test(text)) return null;
  if (/^(?:https?:\/\/|mailto:)/i.test(text)) return safeHref(text);
  if (text.startsWith('//')) return safeHref(`https:${text}`);
  const hasScheme = /^[a-z][a-z0-9+.-]*:/i.test(text);
  if (hasScheme && !/^[a-z0-9.-]+:\d/i.test(text)) return null;
  if (EMAIL_FORM.test(text)) return safeHref(`mailto:${text}`);
  return isLinkableBareHost(text) ? safeHref(`https://${text}`) : null;
}

export function linkHost(href: string): string {
  const url = parseUrl(href);
  if (!url) return href;
  return url.protocol === 'mailto:' ? url.pathname : url.hostname.replace(/^www\./, '');
}

/** Matches from the first letter or digit to the last, without the quotes and brackets around an address. */
const BARE_WORD = /[\p{L}\p{N}](?:.*[\p{L}\p{N}])?/u;

/** Invisible characters that can show letters in another order than they are written. */
const DIRECTION_MARK = /\p{Bidi_Control}/u;

/** Returns a link's host if its text, or the user name in its address, names a different one; else null. */
export function hiddenHost(words: string, href: string): string | null {
  const host = linkHost(href).toLowerCase();
  if (DIRECTION_MARK.test(words)) return host;
  const named = `${words} ${parseUrl(href)?.username ?? ''}`
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .split(/\s+/)
    .flatMap((word) => normalizeHref(BARE_WORD.exec(word)?.[0]) ?? []);
  return named.some((one) => linkHost(one).toLowerCase() !== host) ? host : null;
}

export const linkDisplay = (href: string): string =>
  href
    .replace(/^https?:\/\//i, '')
    .replace(/^mailto:/i, '')
    .replace(/\/$/, '');

export const isAbsoluteHref = (href: string): boolean => /^(?:https?:|mailto:|\/\/)/i.test(href.trim());

export function httpUrlOrNull(address: string | null | undefined): string | null {
  const url = address ? parseUrl(address) : null;
  return url?.protocol === 'http:' || url?.protocol === 'https:' ? url.href : null;
}

/** Opens web and mail addresses. All others are ignored, because agents write links too. */
export function openUrlExternally(address: string): void {
  if (!/^(?:https?:\/\/|mailto:)/i.test(address)) return;
  const bridge = getBridge();
  if (bridge) void Promise.resolve(bridge.openExternal(address)).catch(() => {});
  else window.open(address, '_blank', 'noopener,noreferrer');
}
