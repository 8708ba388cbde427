/** Forms in which paths are compared: systems and people write the same place in many ways. */

/** To macOS the old long s is an s: what is created as ".ſsh" is found as ".ssh". */
export const lower = (text: string): string => text.normalize('NFC').toLowerCase().replaceAll('ſ', 's');

/**
 * Windows reads "C:\Users\Ann\.ssh.\config:x" as "c:/users/ann/.ssh/config": device prefixes, stream names and
 * trailing dots and blanks change nothing. A drive's administrative share is that drive.
 */
export function winKey(path: string): string {
  const plain = lower(path)
    .replaceAll('\\', '/')
    .replace(/^\/\/[?.]\/(unc\/)?/, (_prefix, unc) => (unc ? '//' : ''))
    .replace(/^\/\/[^/]+\/([a-z])\$(?=\/|$)/, '$1:');
  const [first = '', ...rest] = plain.split('/');
  const drive = /^[a-z]:$/.test(first);
  const segments = [drive ? first : winName(first), ...rest.map(winName)];
  return drive && rest.length === 0 ? `${first}/` : segments.join('/');
}

const winName = (segment: string): string => segment.replace(/:.*$/s, '').replace(/[. ]+$/, '');

export const within = (path: string, base: string): boolean =>
  path === base || path.startsWith(base.endsWith('/') ? base : `${base}/`);
