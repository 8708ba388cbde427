/** The number of samples in a frame of 20 ms. The decay factors below apply once per frame. */
const FRAME = 320;
const FRAME_MS = 20;

const ECHO_GATE_TUNING = {
  /** Sound below this level counts as silence, and never opens the gate. */
  floor: 0.012,
  closeAfterMs: 500,
  firstRatio: 0.1,
  leastRatio: 0.005,
  ratioDecay: 0.98984,
  /** The echo is only measured while the application is louder than this. */
  learnAbove: 0.003,
  margin: 2.5,
  playDecay: 0.975,
  leastPlay: 0.0005,
  /** Lowers the threshold while the gate is open, so that it doesn't close at every quieter sound. */
  openFactor: 0.6,
};

/** `gated` is true while the application plays a sound, and `playLevel` is its loudness from 0 to 1. */
type EchoGate = (chunk: Uint8Array, gated: boolean, playLevel?: number) => Uint8Array;

export function levelOf(chunk: Uint8Array): number {
  const samples = new DataView(chunk.buffer, chunk.byteOffset, chunk.byteLength);
  const count = chunk.byteLength >> 1;
  let sum = 0;
  for (let i = 0; i < count; i += 1) sum += (samples.getInt16(i * 2, true) / 32_768) ** 2;
  return count ? Math.sqrt(sum / count) : 0;
}

/** Returns the length of the silence at the end of a chunk, in ms, or null if the whole chunk is silent. */
export function quietAtEnd(chunk: Uint8Array): number | null {
  const size = 2 * FRAME;
  for (let end = chunk.byteLength; end > 0; end -= size) {
    const frame = chunk.subarray(Math.max(0, end - size), end);
    if (levelOf(frame) > ECHO_GATE_TUNING.floor) return ((chunk.byteLength - end) / size) * FRAME_MS;
  }
  return null;
}

function joined(first: Uint8Array | null, second: Uint8Array): Uint8Array {
  if (!first) return second;
  const both = new Uint8Array(first.length + second.length);
  both.set(first);
  both.set(second, first.length);
  return both;
}

/**
 * Creates a gate that replaces the application's own sound in a recording with silence of the same length. It learns
 * how loud this echo is, and opens for a voice that is clearly louder.
 */
export function createEchoGate(): EchoGate {
  const tuning = ECHO_GATE_TUNING;
  let ratio = tuning.firstRatio;
  let envelope = 0;
  let open = false;
  let loudInARow = 0;
  let quietMs = 0;
  let held: Uint8Array | null = null;

  function learn(level: number, play: number, loud: boolean, frames: number): void {
    const heard = level / play;
    if (heard <= ratio) ratio = Math.max(tuning.leastRatio, ratio * tuning.ratioDecay ** frames);
    else if (!loud) ratio = Math.min(1, 0.7 * ratio + 0.3 * heard);
  }

  return (chunk, gated, playLevel = 0) => {
    const frames = chunk.byteLength / 2 / FRAME;
    envelope = Math.max(envelope, playLevel);
    const played = envelope;
    envelope *= tuning.playDecay ** frames;
    if (!gated) {
      // The previous chunk, if it was held back, may contain the beginning of a word.
      const both = joined(held, chunk);
      open = false;
      // If the person is in the middle of a word, one more loud chunk is enough to open the gate.
      loudInARow = quietAtEnd(chunk) === 0 ? 1 : 0;
      quietMs = 0;
      held = null;
      return both;
    }
    const level = levelOf(chunk);
    const play = Math.max(played, tuning.leastPlay);
    const threshold = Math.max(tuning.floor, ratio * play * tuning.margin);
    const loud = level > (open ? threshold * tuning.openFactor : threshold);
    if (!open && played > tuning.learnAbove) learn(level, play, loud, frames);
    if (loud) {
      loudInARow += 1;
      quietMs = 0;
      if (!open && loudInARow >= 2) {
        open = true;
        const both = joined(held, chunk);
        held = null;
        return both;
      }
      if (!open) held = chunk.slice();
    } else {
      loudInARow = 0;
      held = null;
      quietMs += open ? frames * FRAME_MS : 0;
      if (quietMs >= tuning.closeAfterMs) open = false;
    }
    return open ? chunk : new Uint8Array(chunk.byteLength);
  };
}
