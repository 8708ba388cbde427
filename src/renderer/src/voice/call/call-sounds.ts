import { type CallSound, playSound } from 'bolm-ui/voice/call-sounds';

const SOUND_GATE_MS = 1400;
/** The length of a recorded chunk. The one being recorded when a sound begins still contains earlier speech. */
const CHUNK_MS = 128;
let micGateFrom = 0;
let micGateUntil = 0;

/** Plays a sound, and gates the microphone for a moment so that the sound isn't taken for speech. */
export function playUiSound(name: CallSound): void {
  const now = Date.now();
  if (now >= micGateUntil) micGateFrom = now + CHUNK_MS;
  micGateUntil = now + SOUND_GATE_MS;
  playSound(name);
}

export const isSoundGated = (): boolean => Date.now() >= micGateFrom && Date.now() < micGateUntil;
