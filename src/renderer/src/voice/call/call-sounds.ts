import { type CallSound, playSound } from 'bolm-ui/voice/call-sounds';

const SOUND_GATE_MS = 1400;
/** What is being recorded when a sound begins was said before it. */
const CHUNK_MS = 128;
let micGateFrom = 0;
let micGateUntil = 0;

/** The microphone would take the sound for speech, so it is gated for a moment. */
export function playUiSound(name: CallSound): void {
  const now = Date.now();
  if (now >= micGateUntil) micGateFrom = now + CHUNK_MS;
  micGateUntil = now + SOUND_GATE_MS;
  playSound(name);
}

export const isSoundGated = (): boolean => Date.now() >= micGateFrom && Date.now() < micGateUntil;
