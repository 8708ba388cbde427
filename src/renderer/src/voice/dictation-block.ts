import { readStored } from '@/lib/page-storage';
import { getApi, getBridge } from '@/store/state';

/** Why dictation isn't available at the moment. */
export type DictationBlock = 'checking' | 'nomic' | 'offline' | 'server';

let asked: Promise<boolean> | null = null;

/** Returns whether the service can transcribe speech. Only a positive response is cached. */
function serviceListens(): Promise<boolean> {
  asked ??= (getApi()?.transcribeAvailable() ?? Promise.resolve(false)).then((available) => {
    if (!available) asked = null;
    return available;
  });
  return asked;
}

export async function dictationBlockReason(): Promise<DictationBlock | null> {
  if (!navigator.mediaDevices || typeof AudioContext === 'undefined') return 'nomic';
  if (!navigator.onLine) return 'offline';
  if (await serviceListens()) return null;
  return navigator.onLine ? 'server' : 'offline';
}

/** Returns whether the page may use the microphone. Asks the person for permission if they haven't decided yet. */
export async function mayUseMicrophone(): Promise<boolean> {
  // Developers can set this storage entry to simulate a refusal, or to skip the check.
  const simulated = readStored('bolm.dictation.simulate');
  if (simulated === 'denied') return false;
  const voice = getBridge()?.voice;
  if (!voice || simulated === 'skip-permission') return true;
  try {
    let { microphone } = await voice.status();
    if (microphone === 'undetermined') ({ microphone } = await voice.requestMicrophone());
    return microphone === 'granted';
  } catch {
    // The permission is unknown, so the page just tries: if access is denied, opening the microphone will fail.
    return true;
  }
}
