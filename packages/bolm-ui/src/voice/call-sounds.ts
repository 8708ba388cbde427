/** The sounds of a call. They are generated, so that nothing has to load before they play. */

export interface Tone {
  hertz: number;
  /** When the tone starts within its sound. In seconds, like `length`. */
  at: number;
  length: number;
}

const tone = (hertz: number, at = 0, length = 0.16): Tone => ({ hertz, at, length });

export const CALL_SOUNDS = {
  open: [tone(523), tone(784, 0.11, 0.26)],
  end: [tone(659), tone(440, 0.11, 0.26)],
  mute: [tone(392, 0, 0.12)],
  unmute: [tone(587, 0, 0.12)],
  typing: [tone(880, 0, 0.05), tone(988, 0.07, 0.05)],
} satisfies Record<string, Tone[]>;

export type CallSound = keyof typeof CALL_SOUNDS;

/** The sound that is repeated while an agent works. */
const THINKING = [tone(330, 0, 0.3), tone(392, 0.34, 0.3)];
const THINKING_EVERY_MS = 2400;
export type ThinkingLoop = 'first' | 'later';
export const LOUDNESS = { sound: 0.09, first: 0.028, later: 0.014 };

/** A tone reaches its loudness within `RISE` seconds, then fades to the inaudible `FAINT`. */
export const RISE = 0.015;
export const FAINT = 0.0001;

/** The audio output is suspended after this silence. The pauses between the sounds of a working agent are shorter. */
const REST_MS = 5000;
const WINDOW = 512;
let output: { context: AudioContext; analyser: AnalyserNode } | undefined;
let rest: ReturnType<typeof setTimeout> | undefined;
const samples = new Float32Array(WINDOW);

function openOutput() {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  analyser.fftSize = WINDOW;
  analyser.connect(context.destination);
  return { context, analyser };
}

function play(tones: readonly Tone[], loudness: number): void {
  output ??= openOutput();
  const { context, analyser } = output;
  void context.resume();
  // An audio output that isn't suspended processes silence for as long as the page exists.
  clearTimeout(rest);
  rest = setTimeout(() => void context.suspend(), REST_MS);
  for (const { hertz, at, length } of tones) {
    const start = context.currentTime + at;
    const source = context.createOscillator();
    const gain = context.createGain();
    source.frequency.value = hertz;
    gain.gain.setValueAtTime(0, start);
    gain.gain.linearRampToValueAtTime(loudness, start + RISE);
    gain.gain.exponentialRampToValueAtTime(FAINT, start + length);
    source.connect(gain).connect(analyser);
    source.start(start);
    source.stop(start + length);
  }
}

export const playSound = (name: CallSound): void => play(CALL_SOUNDS[name], LOUDNESS.sound);

/** Returns the loudness of the sounds playing now, so that the call doesn't take them for the person's voice. */
export function uiSoundLevel(): number {
  if (!output) return 0;
  output.analyser.getFloatTimeDomainData(samples);
  return Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / WINDOW);
}

let loop: ReturnType<typeof setInterval> | undefined;

export function startThinkingLoop(kind: ThinkingLoop): void {
  stopThinkingLoop();
  loop = setInterval(() => play(THINKING, LOUDNESS[kind]), THINKING_EVERY_MS);
}

export function stopThinkingLoop(): void {
  clearInterval(loop);
  loop = undefined;
}
