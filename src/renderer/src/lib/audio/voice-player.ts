const FADE_IN_S = 0.04;
const FADE_OUT_S = 0.06;
/** Samples by which loudness is judged. */
const WINDOW = 512;

interface Sound {
  source: AudioBufferSourceNode;
  gain: GainNode;
}

/** Plays one voice at a time. The output is made with the first sound, and closed with the page. */
export class VoicePlayer {
  private output?: AudioContext;
  private analyser?: AnalyserNode;
  private sound: Sound | null = null;
  private held = false;
  private readonly samples = new Float32Array(WINDOW);

  /** Resolves once the sound plays; `current` says whether it is still wanted. */
  async play(bytes: ArrayBuffer, current: () => boolean, onEnd: () => void): Promise<void> {
    this.output ??= new AudioContext();
    const { output } = this;
    if (this.held) await output.suspend();
    else if (output.state === 'suspended') await output.resume();
    // Decoding takes the bytes away, and the cache still needs its own.
    const buffer = await output.decodeAudioData(bytes.slice(0));
    if (!current()) return;
    if (!this.analyser) {
      this.analyser = output.createAnalyser();
      this.analyser.fftSize = WINDOW;
      this.analyser.connect(output.destination);
    }
    const source = output.createBufferSource();
    source.buffer = buffer;
    const gain = output.createGain();
    gain.gain.setValueAtTime(0, output.currentTime);
    gain.gain.linearRampToValueAtTime(1, output.currentTime + FADE_IN_S);
    source.connect(gain).connect(this.analyser);
    const sound = { source, gain };
    source.onended = () => {
      if (this.sound !== sound) return;
      this.sound = null;
      onEnd();
    };
    this.sound = sound;
    source.start();
  }

  stop(): void {
    const { output, sound } = this;
    if (!output || !sound) return;
    this.sound = null;
    const now = output.currentTime;
    const { gain } = sound.gain;
    gain.cancelScheduledValues(now);
    gain.setValueAtTime(gain.value, now);
    gain.linearRampToValueAtTime(0, now + FADE_OUT_S);
    sound.source.stop(now + FADE_OUT_S + 0.01);
  }

  /** Silent until it is let go; then it goes on where it was. */
  hold(on: boolean): void {
    this.held = on;
    void (on ? this.output?.suspend() : this.output?.resume());
  }

  /** The strength of the sound that is playing: about 0.1 for speech. */
  loudness(): number {
    if (!this.analyser) return 0;
    this.analyser.getFloatTimeDomainData(this.samples);
    const sum = this.samples.reduce((total, sample) => total + sample * sample, 0);
    return Math.sqrt(sum / WINDOW);
  }

  /** How loud it seems, from 0 to 1. */
  level(): number {
    return Math.min(1, 4 * this.loudness());
  }

  close(): void {
    this.stop();
    void this.output?.close();
    this.output = undefined;
    this.analyser = undefined;
  }
}
