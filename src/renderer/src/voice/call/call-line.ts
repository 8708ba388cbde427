import { LiveStt } from '@shared/voice/live-stt';
import { pcmToWav } from '@shared/voice/pcm';
import { within } from '@/lib/within';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';

/** The service may be behind with the last words, but the agents shouldn't wait for them for long. */
const LAST_WORDS_MS = 3000;
/** In chunks of 128 ms: so far the service may be behind with the first word … */
const BEFORE_WORDS = 40;
/** … and so long, about two minutes, what is said in one go can be kept. */
const MOST_CHUNKS = 1000;

type LineOptions = ConstructorParameters<typeof LiveStt>[0] & { lang: VoiceLanguage };

/** Takes the sound of a call to the service, for one transcript. What was on its way when it breaks isn't lost. */
export class CallLine {
  readonly #live: LiveStt;
  /** Null once it was too much to keep. */
  #sound: Uint8Array[] | null = [];

  constructor(private readonly options: LineOptions) {
    this.#live = new LiveStt({
      ...options,
      onFinal: (text) => {
        // It was all understood.
        this.#sound = null;
        options.onFinal?.(text);
      },
    });
  }

  open = (): Promise<void> => this.#live.open();
  cancel = (): void => this.#live.cancel();

  push(chunk: Uint8Array): void {
    this.#live.push(chunk);
    this.#sound?.push(chunk);
    if (!this.#live.text) this.#sound = this.#sound?.slice(-BEFORE_WORDS) ?? null;
    else if (this.#sound && this.#sound.length > MOST_CHUNKS) this.#sound = null;
  }

  /** Nothing more is said: all that was understood. */
  async whole(): Promise<string> {
    try {
      return await this.#live.end(LAST_WORDS_MS);
    } catch {
      return (await this.#upload().catch(() => '')) || this.#live.text;
    }
  }

  /** Only after words: by itself, a noise would become some. */
  async #upload(): Promise<string> {
    const { lang } = this.options;
    // Recordings are understood in fewer languages.
    if (!this.#live.text || !this.#sound || (lang !== 'de' && lang !== 'en')) return '';
    const wav = new Blob([pcmToWav(this.#sound)], { type: 'audio/wav' });
    return within(LAST_WORDS_MS, new AbortController().signal, (signal) =>
      getApi()!.transcribe(wav, lang, signal),
    );
  }
}
