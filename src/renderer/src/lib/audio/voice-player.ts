const FADE_IN_S = 0.04;
const FADE_OUT_S = 0.06;
/** The number of samples from which the loudness is calculated. */
const WINDOW = 512;

interface Sound {
  source: AudioBufferSourceNode;
  gain: GainNode;
}

/** Plays one voice at a time. The audio output is created with the first sound. */
export class VoicePlayer {
  private output?: AudioContext;
  private analyser?: AnalyserNode;
  private sound: Sound | null = null;
  private held = false;
  private readonly samples = new Float32Array(WINDOW);

  /** Resolves once the sound plays. If `current` returns false after the decoding, the sound is dropped. */
  async play(bytes: ArrayBuffer, current: () => boolean, onEnd: () => void): Promise<void> {
    this.output ??= new AudioContext();
    const { output } = this;
    if (this.held) await output.suspend();
    else if (output.state === 'suspended') await output.resume();
    // Decoding detaches the buffer, and the caller still needs it in its cache.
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

  /** Pauses the sound, or continues it at the same position. */
  hold(on: boolean): void {
    this.held = on;
    void (on ? this.output?.suspend() : this.output?.resume());
  }

  /** Returns the volume of the current sound as its root mean square, which is about 0.1 for speech. */
  loudness(): number {
    if (!this.analyser) return 0;
    this.analyser.getFloatTimeDomainData(this.samples);
    const sum = this.samples.reduce((total, sample) => total + sample * sample, 0);
    return Math.sqrt(sum / WINDOW);
  }

  /** Returns the volume on a scale from 0 to 1 for display. */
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
