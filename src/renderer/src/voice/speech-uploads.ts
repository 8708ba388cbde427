import { pcmToWav } from '@shared/voice/pcm';
import { holdsSpeech, newVoiceGate, voiceGateStep } from '@/lib/audio/voice-gate';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';

/** Cuts a recording at pauses and uploads the pieces. A piece whose upload fails is kept for a retry. */
export class SpeechUploads {
  #chunks: Uint8Array[] = [];
  #gate = newVoiceGate(performance.now());
  #places = 0;
  /** The pieces that aren't text yet, by their position in the recording. */
  readonly #sounds = new Map<number, Blob>();
  readonly #running: Promise<void>[] = [];

  constructor(
    private readonly onPiece: (place: number, piece: string) => void,
    private readonly signal: AbortSignal,
  ) {}

  push(chunk: Uint8Array): void {
    this.#chunks.push(chunk);
  }

  /** Cuts and uploads a piece after a pause. `needed` is false while a stream already transcribes the recording. */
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
    // Another upload of the same piece may have succeeded first.
    if (this.#sounds.delete(place) && piece.trim()) this.onPiece(place, piece);
  }
}
