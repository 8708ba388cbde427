import type { DevicePageInfo, DeviceState } from '@shared/bolm-bridge';

interface DiagnosticsFacts {
  info: DevicePageInfo;
  engine: string;
  locale: string;
  /** The state of the agents' access to this computer; null if it can't be read. */
  device: DeviceState | null;
  /** null when start at login isn't supported. */
  autoStart: boolean | null;
  uptimeSeconds: number;
}

const onOff = (value: boolean) => (value ? 'an' : 'aus');
const size = (bytes: number | null) => (bytes === null ? '?' : `${(bytes / 1_048_576).toFixed(1)} MB`);

/** Removes the addresses, ids and paths that error messages quote. */
const withoutAddresses = (text: string): string => text.replace(/\S*([/\\@]|\.\w|:\d)\S*/g, '…');

function deviceText(device: DeviceState | null): string {
  if (!device) return 'unbekannt';
  const transport = device.transport ? ` (${device.transport})` : '';
  const error = device.lastError ? `, Fehler: ${withoutAddresses(device.lastError)}` : '';
  return `${onOff(device.enabled)}, ${device.status}${transport}${error}`;
}

/** Returns a German text for support. It contains no names of people, no paths and no content. */
export function diagnosticsLines(facts: DiagnosticsFacts): string {
  const { info } = facts;
  const helpers = info.helpers.map(({ name, ok }) => `${name} ${ok ? 'ok' : 'fehlt'}`).join(', ');
  return [
    `Zavi Bolm ${info.version}${info.packaged ? '' : ' (Entwicklung)'}`,
    `System: ${info.os}, ${info.arch}`,
    `Electron: ${info.runtimeVersion}, Chromium ${facts.engine}`,
    `Sprache: ${facts.locale}`,
    `Gerät für Agents: ${deviceText(facts.device)}`,
    `Hilfsprogramme: ${helpers || '—'}`,
    `Beim Anmelden starten: ${facts.autoStart === null ? 'nicht verfügbar' : onOff(facts.autoStart)}`,
    `Speicher: Daten ${size(info.storage.data)}, Zwischenspeicher ${size(info.storage.cache)}`,
    `Läuft seit: ${Math.round(facts.uptimeSeconds / 60)} min`,
  ].join('\n');
}

/** Returns the system's name and version. `type` and `release` come from `node:os`, `systemVersion` from Electron. */
export function systemName(platform: string, systemVersion: string, type: string, release: string): string {
  if (platform === 'darwin') return `macOS ${systemVersion}`;
  if (platform !== 'win32') return `${type} ${release}`;
  return `Windows ${Number(release.split('.')[2]) >= 22_000 ? 11 : 10} (${release})`;
}
