import { pcmToWav } from '@shared/voice/pcm';
import { holdsSpeech, newVoiceGate, voiceGateStep } from '@/lib/audio/voice-gate';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';

/** Keeps what is said, cuts it at pauses, and uploads it piece by piece. A piece that fails is kept for another try. */
export class SpeechUploads {
  #chunks: Uint8Array[] = [];
  #gate = newVoiceGate(performance.now());
  #places = 0;
  /** By their places, until they are text. */
  readonly #sounds = new Map<number, Blob>();
  readonly #running: Promise<void>[] = [];

  constructor(
    private readonly onPiece: (place: number, piece: string) => void,
    private readonly signal: AbortSignal,
  ) {}

  push(chunk: Uint8Array): void {
    this.#chunks.push(chunk);
  }

  /** `needed`: nothing else takes it down. */
  hear(level: number, needed: boolean): void {
    if (voiceGateStep(this.#gate, level, performance.now()) === 'cut' && needed) this.#cut();
  }

  async finish(): Promise<void> {
    this.#cut();
    await Promise.all(this.#running);
    await Promise.all([...this.#sounds.keys()].map((place) => this.#upload(place)));
  }

  #cut(): void {
    const [said, { heard }] = [this.#chunks, this.#gate];
    this.#chunks = [];
    this.#gate = newVoiceGate(performance.now());
    if (!heard && !holdsSpeech(said)) return;
    const place = this.#places++;
    this.#sounds.set(place, new Blob([pcmToWav(said)], { type: 'audio/wav' }));
    this.#running.push(this.#upload(place).catch(() => {}));
  }

  async #upload(place: number): Promise<void> {
    const { signal } = this;
    const piece = await getApi()!.transcribe(this.#sounds.get(place)!, currentLang(), { signal });
    // An earlier try may have brought it already.
    if (this.#sounds.delete(place) && piece.trim()) this.onPiece(place, piece);
  }
}
