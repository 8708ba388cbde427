/** Forms in which paths are compared: systems and people write the same place in many ways. */

/** To macOS "ß" is "ss" and the old long s an s: what is created as ".ßh" or ".ſsh" is found as ".ssh". */
export const lower = (text: string): string => text.normalize('NFC').toUpperCase().toLowerCase();

/**
 * Windows reads "C:\Users\Ann\.ssh.\config:x" as "c:/users/ann/.ssh/config": device prefixes, stream names and
 * trailing dots and blanks change nothing.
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
  // A pattern for this would take its time over a name of many dots.
  while (segment[end - 1] === '.' || segment[end - 1] === ' ') end--;
  return segment.slice(0, end);
}

export const within = (path: string, base: string): boolean =>
  path === base || path.startsWith(base.endsWith('/') ? base : `${base}/`);
