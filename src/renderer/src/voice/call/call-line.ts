import { LiveStt } from '@shared/voice/live-stt';
import { pcmToWav } from '@shared/voice/pcm';
import { holdsSpeech, isClear } from '@/lib/audio/voice-gate';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { quietAtEnd } from './echo-gate';

/** The service may be behind with the last words, but the agents shouldn't wait for them for long. */
const LAST_WORDS_MS = 3000;
/** In chunks of 128 ms: so far the service may be behind with the first word, or a line takes to come back … */
const BEFORE_WORDS = 60;
/** … and so long, about two minutes, what is said in one go can be kept. */
const MOST_CHUNKS = 1000;
/** After four seconds of clear speech a slow service has words too … */
const DEAF_CHUNKS = 32;
/** … unless it was a noise now and then: so many quiet chunks make up for a loud one. */
const FORGIVEN_AFTER = 4;

interface LineOptions extends LiveSttOptions {
  lang: VoiceLanguage;
  /** Somebody speaks, and the service understands nothing. */
  onDeaf: () => void;
}
type LiveSttOptions = ConstructorParameters<typeof LiveStt>[0];

/** Takes the sound of a call to the service, for one transcript. What was on its way when it breaks isn't lost. */
export class CallLine {
  readonly #live: LiveStt;
  /** Null once it was too much to keep. */
  #sound: Uint8Array[] | null = [];
  #state: 'opening' | 'open' | 'lost' = 'opening';
  /** Chunks of clear speech without any words. */
  #wordless = 0;

  /** `before`: the line whose place it takes. */
  constructor(
    private readonly options: LineOptions,
    before?: CallLine,
  ) {
    this.#live = new LiveStt({
      ...options,
      onError: (code) => {
        this.#state = 'lost';
        options.onError?.(code);
      },
      onFinal: (text) => {
        // It was all understood.
        this.#sound = null;
        options.onFinal?.(text);
      },
    });
    // A lost one can't tell its first word any more.
    if (before && before.#state === 'lost' && before.mayHoldWord)
      for (const chunk of before.#sound ?? []) this.push(chunk);
  }

  async open(): Promise<void> {
    try {
      await this.#live.open();
      this.#state = 'open';
    } catch (failure) {
      this.#state = 'lost';
      throw failure;
    }
  }

  cancel = (): void => this.#live.cancel();

  push(chunk: Uint8Array): void {
    this.#live.push(chunk);
    this.#sound?.push(chunk);
    if (!this.#live.text) this.#sound = this.#sound?.slice(-BEFORE_WORDS) ?? null;
    else if (this.#sound && this.#sound.length > MOST_CHUNKS) this.#sound = null;
    if (this.#state === 'open' && !this.#live.text) this.#listenForSpeech(chunk);
  }

  #listenForSpeech(chunk: Uint8Array): void {
    this.#wordless = Math.max(0, this.#wordless + (isClear(chunk) ? 1 : -1 / FORGIVEN_AFTER));
    if (this.#wordless < DEAF_CHUNKS) return;
    this.#state = 'lost';
    this.cancel();
    this.options.onDeaf();
  }

  /** Something was said, and no word of it is there yet. */
  get mayHoldWord(): boolean {
    return !this.#live.text && this.#sound?.some((chunk) => quietAtEnd(chunk) !== null) === true;
  }

  /** Nothing more is said: all that was understood. `begun`: the sentence began on another line. */
  async whole(begun = false): Promise<string> {
    try {
      return await this.#live.end(LAST_WORDS_MS);
    } catch {
      return (await this.#upload(begun).catch(() => '')) || this.#live.text;
    }
  }

  /** Only after words: by itself, a noise would become some. */
  async #upload(begun: boolean): Promise<string> {
    const { lang } = this.options;
    // Recordings are understood in fewer languages.
    if (!this.#sound || (lang !== 'de' && lang !== 'en')) return '';
    if (!this.#live.text && !(begun && holdsSpeech(this.#sound))) return '';
    const wav = new Blob([pcmToWav(this.#sound)], { type: 'audio/wav' });
    return getApi()!.transcribe(wav, lang, { patience: LAST_WORDS_MS });
  }
}
