const VOICE_PREVIEW_FADE_IN = 0.04;
const VOICE_PREVIEW_FADE_OUT = 0.06;

interface Sound {
  source: AudioBufferSourceNode;
  gain: GainNode;
}

/** Plays one voice at a time. The output is made with the first sound, and closed with the page. */
export class PreviewPlayer {
  private output?: AudioContext;
  private analyser?: AnalyserNode;
  private sound: Sound | null = null;
  private readonly samples = new Uint8Array(256);

  /** Resolves once the sound plays; `current` says whether it is still wanted. */
  async play(bytes: ArrayBuffer, current: () => boolean, onEnd: () => void): Promise<void> {
    this.output ??= new AudioContext();
    const { output } = this;
    if (output.state === 'suspended') await output.resume();
    // Decoding takes the bytes away, and the cache still needs its own.
    const buffer = await output.decodeAudioData(bytes.slice(0));
    if (!current()) return;
    if (!this.analyser) {
      this.analyser = output.createAnalyser();
      this.analyser.fftSize = 512;
      this.analyser.connect(output.destination);
    }
    const source = output.createBufferSource();
    source.buffer = buffer;
    const gain = output.createGain();
    gain.gain.setValueAtTime(0, output.currentTime);
    gain.gain.linearRampToValueAtTime(1, output.currentTime + VOICE_PREVIEW_FADE_IN);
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
    gain.linearRampToValueAtTime(0, now + VOICE_PREVIEW_FADE_OUT);
    sound.source.stop(now + VOICE_PREVIEW_FADE_OUT + 0.01);
  }

  /** How loud it is right now, from 0 to 1. */
  level(): number {
    if (!this.analyser) return 0;
    this.analyser.getByteTimeDomainData(this.samples);
    const sum = this.samples.reduce((total, sample) => total + ((sample - 128) / 128) ** 2, 0);
    return Math.min(1, 4 * Math.sqrt(sum / this.samples.length));
  }

  close(): void {
    this.stop();
    void this.output?.close();
    this.output = undefined;
    this.analyser = undefined;
  }
}
