import type { MicrophoneStatus } from '@shared/bolm-bridge';
import { shell, systemPreferences } from 'electron';

type Permission = MicrophoneStatus['microphone'];

/** The systems' settings pages for the microphone. Linux has none: a refusal shows only when the page records. */
const SETTINGS: Partial<Record<string, string>> = {
  darwin: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Microphone',
  win32: 'ms-settings:privacy-microphone',
};

export function micPermission(): Permission {
  if (!SETTINGS[process.platform]) return 'granted';
  try {
    const access = systemPreferences.getMediaAccessStatus('microphone');
    if (access === 'granted') return 'granted';
    return access === 'denied' || access === 'restricted' ? 'denied' : 'undetermined';
  } catch {
    return 'undetermined';
  }
}

/** Requests permission to use the microphone. Only macOS asks the person itself, and only once. */
export async function requestMic(): Promise<Permission> {
  const permission = micPermission();
  if (permission !== 'undetermined' || process.platform !== 'darwin') return permission;
  try {
    return (await systemPreferences.askForMediaAccess('microphone')) ? 'granted' : 'denied';
  } catch {
    return micPermission();
  }
}

export async function openVoiceSettings(): Promise<void> {
  const address = SETTINGS[process.platform];
  if (address) await shell.openExternal(address).catch(() => {});
}
