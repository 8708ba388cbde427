import { liveSttUrl } from '@shared/voice/live-messages';
import { LiveStt } from '@shared/voice/live-stt';
import { joinPiece } from '@/lib/audio/transcript';
import { holdsSpeech, isClear } from '@/lib/audio/voice-gate';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { quietAtEnd } from './echo-gate';
import { newWordsTail, speechWords } from './heard-words';

/** The microphone's sound comes in such pieces. */
export const CHUNK_MS = 128;
const TRY_AGAIN_MS = 300;
/** The service may be behind with the last words, but the agents shouldn't wait for them for long. */
const LAST_WORDS_MS = 3000;
/** So long it is asked for them again, over one line after the other, and as long as it takes to hear it all. */
const LONGEST_WAIT_MS = 60_000;
/** In chunks: so far the service may be behind with the first word … */
const BEFORE_WORDS = 120;
/** … and nobody speaks for longer than five minutes without a pause. */
const MOST_CHUNKS = 2400;
/** So much may have been said, in chunks, until the service's own end of a transcript is known. */
const ON_THE_WAY = 24;
/** After four seconds of clear speech a slow service has words too, and more of them after two and a half … */
const DEAF_CHUNKS = { first: 32, next: 20 };
/** … unless it was a noise now and then: so many quiet chunks make up for a loud one. */
const FORGIVEN_AFTER = 4;
/** A service without words that still hears says so at once when it is asked. */
const ANSWER_MS = 1000;

/** Of a noise, a service may understand a full stop. */
const withWords = (text: string): string => (speechWords(text).length > 0 ? text : '');
const bare = (text: string): string => speechWords(text).join('');
const isSilent = (chunk: Uint8Array): boolean => quietAtEnd(chunk) === null;

/** Of a silence, all but its first chunk. */
const isPause = (chunk: Uint8Array, i: number, sound: Uint8Array[]): boolean =>
  i > 0 && isSilent(chunk) && isSilent(sound[i - 1]!);

/** What follows the longest pause, with the end of that; without a pause, only the latest chunk. */
function sincePause(sound: Uint8Array[]): Uint8Array[] {
  let [end, longest, length] = [sound.length - 1, 2, 0];
  for (const [i, chunk] of sound.entries()) {
    length = isSilent(chunk) ? length + 1 : 0;
    if (length >= longest) [end, longest] = [i, length];
  }
  return sound.slice(end);
}

/** New words, more of what is being heard once more, or none: the service repeats itself. */
export type News = 'new' | 'again' | null;

interface TurnHost {
  lang: VoiceLanguage;
  /** All that was understood so far. */
  onText: (text: string, news: News) => void;
  /** The line that was begun at that time broke, or can't be made. */
  onLost: (begunAt: number) => void;
  /** Somebody speaks, and the service understands nothing; false: it was a noise. */
  onDeaf: (isDeaf: boolean) => void;
  /** A line stands. Once all is said, only its answer shows that. */
  onBack: () => void;
}

/**
 * What the person says in one go. Its sound is kept until all of it is text: after any break of the line, the next one
 * hears the whole of it again.
 */
export class SpokenTurn {
  text = '';
  /** Clear speech since the service last understood something, in chunks. */
  wordless = 0;
  #sound: Uint8Array[] = [];
  #line: LiveStt | null = null;
  #begunAt = 0;
  #openSince: number | null = null;
  /** What the line has understood. */
  #latest = '';
  /** When it last told something, new or not. */
  #toldAt = 0;
  /** What the service has ended by itself. It would end there each time, so this isn't heard again. */
  #done = '';
  /** The text at which the service was last thought to be deaf, or didn't tell the end. */
  #doubted = '';
  #isEnded = false;
  /** Without a pause after the last word. */
  #isCutShort = false;
  #settle: ((isWhole: boolean) => void) | null = null;
  #isOver = false;

  constructor(private readonly host: TurnHost) {}

  /** The service has told something just now: it surely hears. */
  get isHeard(): boolean {
    return Date.now() - this.#toldAt < LAST_WORDS_MS;
  }

  push(chunk: Uint8Array): void {
    if (this.#isOver) return;
    this.#sound.push(chunk);
    // The silence before it needn't be heard again, nor a noise that the service has heard by now.
    if (!this.text && this.#sound.length > 2 && this.#sound.slice(0, 2).every(isSilent)) this.#sound.shift();
    const isNoise = !this.text && this.#openSince && Date.now() - this.#openSince > LAST_WORDS_MS;
    this.#sound = this.#sound.slice(isNoise ? -BEFORE_WORDS : -MOST_CHUNKS);
    if (!this.#line) this.#connect();
    this.wordless = Math.max(0, this.wordless + (isClear(chunk) ? 1 : -1 / FORGIVEN_AFTER));
    if (!this.#line || !this.#openSince) return;
    this.#line.push(chunk);
    const tells = Date.now() - this.#toldAt < ANSWER_MS;
    if (!tells && this.wordless >= (this.#latest ? DEAF_CHUNKS.next : DEAF_CHUNKS.first)) void this.#doubt();
  }

  /** Nothing more is said once `delivered`. Settles when all of it is text; false: not all of it could be understood. */
  async end(delivered?: Promise<void>): Promise<boolean> {
    this.#isEnded = true;
    this.#isCutShort = delivered !== undefined;
    await delivered;
    if (this.text === this.#done && this.#sound.every(isSilent)) this.cancel();
    if (this.#isOver) return true;
    const over = new Promise<boolean>((settle) => {
      this.#settle = settle;
    });
    setTimeout(this.giveUp, LONGEST_WAIT_MS + this.#sound.length * CHUNK_MS);
    if (this.#openSince) void this.#finish();
    return over;
  }

  cancel = (): void => this.#close(true);

  /** Nobody can wait any longer. A noise is no loss. */
  giveUp = (): void => this.#close(!this.text && !holdsSpeech(this.#sound));

  #close(isWhole: boolean): void {
    if (this.#isOver) return;
    this.#isOver = true;
    this.#line?.cancel();
    this.#settle?.(isWhole);
    this.#sound = [];
  }

  /** `isQuiet`: nobody noticed that the line is another one. */
  #connect(isQuiet = false): void {
    const api = getApi();
    if (this.#isOver || !api) return;
    // Heard again, it grows anew: what is in sight stays until there is more.
    const before = this.text;
    const repeated = isQuiet ? null : 'again';
    const told = new Set(['']);
    this.#latest = '';
    this.#begunAt = Date.now();
    const line = new LiveStt({
      Socket: WebSocket,
      url: liveSttUrl(api.apiBase),
      token: api.token,
      lang: this.host.lang,
      onPartial: (partial) => {
        const text = withWords(partial);
        const all = joinPiece(this.#done, text);
        const isMore = newWordsTail(all, before) !== '';
        // Digits may form one growing word.
        const isLonger = newWordsTail(text, this.#latest) !== '' || bare(text).startsWith(bare(this.#latest));
        // The service repeats and corrects itself: only a longer text is news, unless it was told before.
        const isNews = isLonger && !told.has(bare(text));
        this.#latest = text;
        told.add(bare(text));
        this.#tell(isMore ? all : before, isNews ? (isMore ? 'new' : repeated) : null);
      },
      onFinal: (text) => {
        // Without words, the service has heard silence. Only one that ends at once doesn't listen at all.
        if (!withWords(text))
          return Date.now() - this.#openSince! > TRY_AGAIN_MS ? this.#again(true) : this.#lost();
        this.#done = joinPiece(this.#done, text);
        // The service ended in the longest pause. What was said since was on its way, and has to be heard again.
        const begin = this.#sound.findIndex((chunk) => !isSilent(chunk));
        this.#sound = sincePause(this.#sound.slice(Math.max(begin, this.#sound.length - ON_THE_WAY)));
        const rest = this.#sound.every(isSilent) ? null : 'again';
        this.#tell(this.#done, newWordsTail(this.#done, this.text) ? 'new' : rest);
        this.#again();
      },
      onError: () => this.#lost(),
    });
    this.#line = line;
    line.open().then(
      () => {
        if (this.#isOver) return;
        this.#openSince = Date.now();
        this.wordless = 0;
        // In a pause, the service might end before it has heard the rest.
        this.#sound = this.#sound.filter((chunk, i, sound) => !isPause(chunk, i, sound));
        for (const chunk of this.#sound) line.push(chunk);
        if (this.#settle) void this.#finish();
        else this.host.onBack();
      },
      () => this.#lost(),
    );
  }

  #tell(text: string, news: News): void {
    this.text = text;
    this.#toldAt = Date.now();
    if (news) this.wordless = 0;
    if (this.#isEnded) this.host.onBack();
    else this.host.onText(text, news);
  }

  #lost(): void {
    if (this.#isOver) return;
    this.host.onLost(this.#begunAt);
    this.#again();
  }

  #again(isQuiet = false): void {
    this.#openSince = null;
    this.#line?.cancel();
    setTimeout(() => this.#connect(isQuiet), TRY_AGAIN_MS);
  }

  async #finish(): Promise<void> {
    // What was said before the line stood, it hears at least as fast as it was said.
    const behind = this.#sound.length * CHUNK_MS - (Date.now() - this.#openSince!);
    const line = this.#line!;
    try {
      const last = withWords(await line.end(LAST_WORDS_MS + Math.max(0, behind)));
      this.text = joinPiece(this.#done, last) || this.text;
      // The service may have ended by itself before it heard the last word.
      if (this.#isCutShort && this.wordless > 0 && bare(last) === bare(this.#latest)) return this.#again();
      this.host.onBack();
      this.#close(true);
    } catch (failure) {
      if (!this.#latest || (failure as Error).message !== 'timeout') return this.#lost();
      const all = joinPiece(this.#done, this.#latest);
      // Two lines that have understood the same have heard all.
      const isWhole = bare(all) === bare(this.#doubted);
      this.#doubted = all;
      if (!isWhole) return this.#again();
      this.text = all;
      this.#close(true);
    }
  }

  /** The line may only seem to stand. One that answers has heard a noise, or music. */
  async #doubt(): Promise<void> {
    this.wordless = 0;
    this.#openSince = null;
    const answer = await this.#line!.end(ANSWER_MS).catch(() => null);
    if (this.#isOver) return;
    const hears = answer !== null;
    if (hears) this.#toldAt = Date.now();
    // Noise needn't be heard again, except for the beginning of a word.
    if (hears && !withWords(answer) && !this.text) this.#sound = this.#sound.slice(-ON_THE_WAY);
    this.host.onDeaf(!hears);
    this.#again(hears);
  }
}
