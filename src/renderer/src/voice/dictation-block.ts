import { readStored } from '@/lib/page-storage';
import { getApi, getBridge } from '@/store/state';

/** Why nothing can be dictated right now. */
export type DictationBlock = 'checking' | 'nomic' | 'offline' | 'server';

let asked: Promise<boolean> | null = null;

/** A service that transcribes goes on doing so; one that doesn't is asked again. */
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

/** Asks the system for the microphone where it has such a question. */
export async function mayUseMicrophone(): Promise<boolean> {
  // For development.
  const simulated = readStored('bolm.dictation.simulate');
  if (simulated === 'denied') return false;
  const voice = getBridge()?.voice;
  if (!voice || simulated === 'skip-permission') return true;
  try {
    let { microphone } = await voice.status();
    if (microphone === 'undetermined') ({ microphone } = await voice.requestMicrophone());
    return microphone === 'granted';
  } catch {
    // The page will meet a refusal when it opens the microphone.
    return true;
  }
}
