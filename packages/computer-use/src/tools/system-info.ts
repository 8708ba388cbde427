import { arch, cpus, freemem, hostname, release, totalmem, uptime } from 'node:os';
import { IS_WIN, PLATFORM } from '../platform';

/** Corrections for agents on Windows, because the service describes the tools as they are on a Mac. */
const WINDOWS_NOTES = [
  'This is a Windows PC, not a Mac.',
  'os_run_command runs Windows PowerShell 5.1.',
  "Key names: 'ctrl', 'alt', 'shift', 'win'; 'cmd' is sent as Ctrl (e.g. ['ctrl', 'c']).",
  "os_launch_app takes the name from the Start menu (e.g. 'Microsoft Edge', 'Explorer', 'Notepad').",
  'Coordinates are screen points like the screenshot (display scaling is handled by the app).',
  'Apps running as administrator cannot be controlled (Windows blocks input to them).',
];

export function getSystemInfo() {
  const processors = cpus();
  return {
    platform: PLATFORM,
    ...(IS_WIN && { os: windowsName(release()) }),
    release: release(),
    arch: arch(),
    hostname: hostname(),
    cpuModel: processors[0]?.model || 'Unknown',
    cpuCores: processors.length,
    totalMemory: totalmem(),
    freeMemory: freemem(),
    uptime: uptime(),
    ...(IS_WIN && { notes: WINDOWS_NOTES }),
  };
}

/** Tells Windows 10 and 11 apart by their build number, since both report version 10.0. */
export function windowsName(release: string): string {
  const build = /^10\.0\.(\d+)/.exec(release)?.[1];
  if (!build) return 'Windows';
  return Number(build) >= 22_000 ? 'Windows 11' : 'Windows 10';
}
