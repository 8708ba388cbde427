/** Rules for files that agents send to this computer. */

export const MAX_BYTES = 25 * 1024 * 1024;
const MAX_RECORDS = 300;
const MAX_NUMBER = 500;
const DOUBLE_EXTENSIONS = ['.tar.gz', '.tar.bz2', '.tar.xz', '.tar.zst'];

function splitName(name: string): { stem: string; extension: string } {
  const lower = name.toLowerCase();
  const double = DOUBLE_EXTENSIONS.find((ending) => lower.endsWith(ending) && name.length > ending.length);
  const dot = double ? name.length - double.length : name.lastIndexOf('.');
  if (dot <= 0 || dot === name.length - 1) return { stem: name, extension: '' };
  return { stem: name.slice(0, dot), extension: name.slice(dot) };
}

function numberedName(name: string, n: number): string {
  if (n <= 0) return name;
  const { stem, extension } = splitName(name);
  return `${stem} (${n})${extension}`;
}

export const downloadNames = (name: string, most = MAX_NUMBER): string[] =>
  Array.from({ length: most + 1 }, (_, n) => numberedName(name, n));

type SavedDeviceKind = 'mac' | 'windows' | 'linux';

export const savedDeviceKind = (platform: string): SavedDeviceKind =>
  platform === 'darwin' ? 'mac' : platform === 'win32' ? 'windows' : 'linux';

/** Files from agents are saved without a click only if the person lets agents work autonomously. */
export const autoSaveAllowed = (offer: { enabled: unknown; osAccess: unknown; level: unknown }): boolean =>
  offer.enabled === true && offer.osAccess === 'control' && offer.level === 'autonomous';

/** Keeps the newest records, and drops invalid ones from a settings file that was edited by hand. */
export function pruneSaved<T extends { path: string; at: string }>(
  records: Record<string, T>,
  most = MAX_RECORDS,
): Record<string, T> {
  const good = Object.entries(records).filter(([, record]) => typeof record?.path === 'string');
  if (good.length > most) {
    const time = (record: T) => String(record.at ?? '');
    good.sort(([, a], [, b]) => (time(a) < time(b) ? 1 : time(a) > time(b) ? -1 : 0));
  }
  return Object.fromEntries(good.slice(0, most));
}

export function safeMessageId(id: unknown): string | null {
  const text = String(id ?? '');
  return /^[0-9a-fA-F-]{8,64}$/.test(text) ? text : null;
}

export const safeUploadPath = (path: unknown): string | null =>
  typeof path === 'string' && /^\/bolm\/os\/uploads\/os_[0-9a-f]{32}$/.test(path) ? path : null;

/** Returns the file attribute that makes macOS warn before a downloaded file is first opened. */
export const quarantineValue = (now: number, agent = 'Zavi Bolm'): string =>
  `0081;${Math.floor(now / 1000).toString(16)};${agent.replaceAll(';', ' ')};`;

/** Makes Windows warn before a downloaded file is opened. Zone 3 is the internet. */
export const ZONE_IDENTIFIER = '[ZoneTransfer]\r\nZoneId=3\r\n';
