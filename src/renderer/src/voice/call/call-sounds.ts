import { type CallSound, playSound } from 'bolm-ui/voice/call-sounds';

const SOUND_GATE_MS = 1400;
let micGateUntil = 0;

/** The microphone would take the sound for speech, so it is gated for a moment. */
export function playUiSound(name: CallSound): void {
  micGateUntil = Date.now() + SOUND_GATE_MS;
  playSound(name);
}

export const isSoundGated = (): boolean => Date.now() < micGateUntil;
