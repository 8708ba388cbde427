/** Forms in which paths are compared, since the same place can be written in many ways. */

/** macOS treats "ß" like "ss" and "ſ" like "s": a folder created as ".ßh" or ".ſsh" is also found as ".ssh". */
export const lower = (text: string): string => text.normalize('NFC').toUpperCase().toLowerCase();

/**
 * Windows ignores case, device prefixes, stream names, and trailing dots and blanks: "C:\Users\Ann\.ssh.\config:x" is
 * the same place as "c:/users/ann/.ssh/config".
 */
export function winKey(path: string): string {
  const plain = path
    .normalize('NFC')
    .toLowerCase()
    .replaceAll('ſ', 's')
    .replaceAll('\\', '/')
    .replace(/^\/\/[?.]\/(unc\/)?/, (_prefix, unc) => (unc ? '//' : ''));
  const [first = '', ...rest] = plain.split('/');
  const drive = /^[a-z]:$/.test(first);
  const segments = [drive ? first : winName(first), ...rest.map(winName)];
  return drive && rest.length === 0 ? `${first}/` : segments.join('/');
}

function winName(segment: string): string {
  const colon = segment.indexOf(':');
  let end = colon < 0 ? segment.length : colon;
  // A regular expression would be slow for a name with many dots.
  while (segment[end - 1] === '.' || segment[end - 1] === ' ') end--;
  return segment.slice(0, end);
}

export const within = (path: string, base: string): boolean =>
  path === base || path.startsWith(base.endsWith('/') ? base : `${base}/`);
