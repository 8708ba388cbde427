import { liveSttUrl } from '@shared/voice/live-messages';
import { LiveStt } from '@shared/voice/live-stt';
import { joinPiece } from '@/lib/audio/transcript';
import { holdsSpeech, isSpeechLevel } from '@/lib/audio/voice-gate';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { levelOf, quietAtEnd } from './echo-gate';
import { joinWords, newWordsTail, speechWords } from './heard-words';

/** The length of each chunk of sound from the microphone. */
export const CHUNK_MS = 128;
const TRY_AGAIN_MS = 300;
/** How long to wait for the final transcript when the person stops speaking. Only then can the agents answer. */
const LAST_WORDS_MS = 3000;
/** How long to retry over new connections until all is recognised. The length of the recorded sound is added. */
const LONGEST_WAIT_MS = 60_000;
/** How many chunks are kept while no word is recognised, because the first word can arrive this late. */
const BEFORE_WORDS = 120;
/** How many chunks are kept at most. Nobody speaks for longer than these five minutes without a pause. */
const MOST_CHUNKS = 2400;
/** How many chunks may be recorded before the page learns that the service has ended a transcript. */
const ON_THE_WAY = 24;
/** The service usually sends a word at most this many chunks after the person said it. */
const BEHIND = 8;
/** After this many chunks of clear speech, even a slow service has new words. If not, the connection is checked. */
const DEAF_CHUNKS = { first: 32, next: 20 };
/** How many quiet chunks cancel out a loud one, so that occasional noises don't add up to speech. */
const FORGIVEN_AFTER = 4;
/** How quickly a working service responds when the transcript is ended, even if it hasn't recognised any words. */
const ANSWER_MS = 1000;

/** Returns the text, or an empty one if it has no words: from a noise, a service may recognise only a full stop. */
const withWords = (text: string): string => (speechWords(text).length > 0 ? text : '');
const bare = (text: string): string => speechWords(text).join('');
const isSilent = (chunk: Uint8Array): boolean => quietAtEnd(chunk) === null;

/** Returns for each chunk whether it belongs to a pause: it is silent or, in a noisy room, about the quietest. */
function findPauses(sound: Uint8Array[]): boolean[] {
  const levels = sound.map(levelOf);
  const room = 1.5 * Math.min(...levels);
  return sound.map((chunk, i) => isSilent(chunk) || levels[i]! <= room);
}

/** Keeps only the first chunk of each pause. */
const shortenPauses = (sound: Uint8Array[], isPause: boolean[]): Uint8Array[] =>
  sound.filter((_, i) => !isPause[i] || !isPause[i - 1]);

/** Returns the sound from the last chunk of the longest pause on. */
function sincePause(sound: Uint8Array[]): Uint8Array[] {
  let [end, longest, length] = [0, 1, 0];
  for (const [i, isPause] of findPauses(sound).entries()) {
    length = isPause ? length + 1 : 0;
    if (length >= longest) [end, longest] = [i, length];
  }
  return sound.slice(end);
}

/** The content that a transcript adds: new words, words that are recognised again over a new connection, or nothing. */
export type TranscriptChange = 'new' | 'again' | null;

interface TurnHost {
  lang: VoiceLanguage;
  /** Receives all text that was recognised so far. */
  onText: (text: string, change: TranscriptChange) => void;
  /** Called when a connection is lost or can't be opened, with the time when it was started. */
  onLost: (begunAt: number) => void;
  /** Reports whether the service has stopped responding to clear sound. False means that the sound was a noise. */
  onDeaf: (isDeaf: boolean) => void;
  /** Called when a connection works. After the end of the turn, only a response from the service shows that. */
  onBack: () => void;
}

/**
 * Recognises what the person says in one turn. The sound is kept until all of it is text, so that it can be sent again
 * over a new connection after a disconnect.
 */
export class SpokenTurn {
  text = '';
  /** How many chunks of clear speech have arrived since the service last recognised something. */
  wordless = 0;
  #sound: Uint8Array[] = [];
  #line: LiveStt | null = null;
  #begunAt = 0;
  #openSince: number | null = null;
  /** The text recognised over the current connection. */
  #latest = '';
  /** When the service last sent a transcript, whether it was new or not. */
  #toldAt = 0;
  /** When the service last sent new words, or recognised earlier ones again. */
  #newWordsAt = 0;
  /** When the first sound on the current connection began, or 0 if that was before the connection was opened. */
  #soundFrom: number | null = null;
  /** How many chunks after the beginning of speech its first word arrived. */
  #behind = BEHIND;
  /** The text of transcripts that the service has ended by itself. Their sound isn't sent again. */
  #done = '';
  /** Whether the end of that sound may be sent again after all, so that the next transcript repeats some words. */
  #overlaps = false;
  /** The text recognised when the service last failed to return its final transcript in time. */
  #doubted = '';
  #isEnded = false;
  /** Whether the microphone was closed, so there may be no pause after the last word. */
  #isCutShort = false;
  #settle: ((isWhole: boolean) => void) | null = null;
  #isOver = false;

  constructor(private readonly host: TurnHost) {}

  /** Whether the service has sent a transcript recently, which shows that it receives the sound. */
  get isHeard(): boolean {
    return Date.now() - this.#toldAt < LAST_WORDS_MS;
  }

  push(chunk: Uint8Array): void {
    if (this.#isOver) return;
    this.#sound.push(chunk);
    // Silence before the first word never has to be sent again, nor does a noise that the service has received.
    if (!this.text && this.#sound.length > 2 && this.#sound.slice(0, 2).every(isSilent)) this.#sound.shift();
    const isNoise = !this.text && this.#openSince && Date.now() - this.#openSince > LAST_WORDS_MS;
    this.#sound = this.#sound.slice(isNoise ? -BEFORE_WORDS : -MOST_CHUNKS);
    if (!this.#line) this.#connect();
    this.wordless = Math.max(0, this.wordless + (isSpeechLevel(chunk) ? 1 : -1 / FORGIVEN_AFTER));
    if (!this.#line || !this.#openSince) return;
    this.#line.push(chunk);
    if (!isSilent(chunk)) this.#soundFrom ??= Date.now() - CHUNK_MS;
    const isResponding = Date.now() - this.#toldAt < ANSWER_MS;
    if (!isResponding && this.wordless >= (this.#latest ? DEAF_CHUNKS.next : DEAF_CHUNKS.first))
      void this.#doubt();
  }

  /** Ends the turn once `delivered` resolves. The result is false if a part of it couldn't be recognised. */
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

  /** Ends the turn without waiting any longer. If it only contained a noise, nothing is missing. */
  giveUp = (): void => this.#close(!this.text && !holdsSpeech(this.#sound));

  #close(isWhole: boolean): void {
    if (this.#isOver) return;
    this.#isOver = true;
    this.#line?.cancel();
    this.#settle?.(isWhole);
    this.#sound = [];
  }

  /** Opens a new connection. With `isQuiet`, text that is only recognised again isn't reported as such. */
  #connect(isQuiet = false): void {
    const api = getApi();
    if (this.#isOver || !api) return;
    // The service recognises the sound again from its beginning. The old text stays until the new one is longer.
    const before = this.text;
    const repeated = isQuiet ? null : 'again';
    const seenTexts = new Set(['']);
    let longest = 0;
    this.#latest = '';
    this.#begunAt = Date.now();
    const line = new LiveStt({
      Socket: WebSocket,
      url: liveSttUrl(api.apiBase),
      token: api.token,
      lang: this.host.lang,
      onPartial: (partial) => {
        const text = withWords(partial);
        const all = this.#afterDone(text);
        const isMore = newWordsTail(all, before) !== '';
        // The service may write several digits as one growing word.
        const isLonger = newWordsTail(text, this.#latest) !== '' || bare(text).startsWith(bare(this.#latest));
        // Words can also be added by rewriting, as when "9 Uhr" becomes "9:30 Uhr". In silence, that is a correction.
        const isRewritten = bare(text).length > longest && holdsSpeech(this.#sound.slice(-BEHIND));
        // The service repeats and corrects its transcripts. Only a text that it hasn't sent before is new.
        const isNew = (isLonger || isRewritten) && !seenTexts.has(bare(text));
        if (text && !this.#latest && this.#soundFrom)
          this.#behind = Math.min(BEHIND, Math.ceil((Date.now() - this.#soundFrom) / CHUNK_MS));
        this.#latest = text;
        seenTexts.add(bare(text));
        longest = Math.max(longest, bare(text).length);
        this.#tell(isMore ? all : before, isNew ? (isMore ? 'new' : repeated) : null);
      },
      onFinal: (text) => {
        if (!withWords(text)) {
          // If the transcript ended immediately, the service isn't listening. Otherwise, it heard silence or a noise.
          if (Date.now() - this.#openSince! <= TRY_AGAIN_MS) return this.#lost();
          this.#toldAt = Date.now();
          // The same noise would end the next transcript too. Only its end is sent again, where a word may have begun.
          if (this.text === this.#done)
            this.#sound = shortenPauses(this.#sound, findPauses(this.#sound)).slice(-ON_THE_WAY);
          return this.#again(true);
        }
        this.#done = this.#afterDone(text);
        // The service ended its transcript in the longest pause after its last word. Later sound has to be sent again.
        const begin = this.#sound.findIndex((chunk) => !isSilent(chunk));
        // The first words on a connection may have been said long before, while it was being opened.
        const behind = this.#newWordsAt - this.#openSince! > BEHIND * CHUNK_MS ? this.#behind : BEHIND;
        const recent = Math.ceil((Date.now() - this.#newWordsAt) / CHUNK_MS) + behind;
        this.#sound = sincePause(this.#sound.slice(Math.max(begin, this.#sound.length - recent)));
        const isMore = newWordsTail(this.#done, this.text) !== '';
        // If an earlier pause was longer, the last words are sent again. They arrived at least half the delay after it.
        this.#overlaps = isMore || this.#sound.length > recent - behind / 2;
        const rest = this.#sound.every(isSilent) ? null : 'again';
        this.#tell(this.#done, isMore ? 'new' : rest);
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
        // Pauses are shortened. Otherwise the service might end its transcript in one of them, before the rest.
        this.#sound = shortenPauses(this.#sound, this.#sound.map(isSilent));
        this.#soundFrom = this.#sound.every(isSilent) ? null : 0;
        for (const chunk of this.#sound) line.push(chunk);
        if (this.#settle) void this.#finish();
        else this.host.onBack();
      },
      () => this.#lost(),
    );
  }

  /** Adds a transcript to those that the service has ended. */
  #afterDone(text: string): string {
    return (this.#overlaps ? joinPiece : joinWords)(this.#done, text);
  }

  #tell(text: string, change: TranscriptChange): void {
    this.text = text;
    this.#toldAt = Date.now();
    if (change) {
      this.wordless = 0;
      this.#newWordsAt = Date.now();
    }
    if (this.#isEnded) this.host.onBack();
    else this.host.onText(text, change);
  }

  #lost(): void {
    if (this.#isOver) return;
    this.host.onLost(this.#begunAt);
    // The next connection has to catch up first, so its words arrive later.
    this.#behind = BEHIND;
    this.#again();
  }

  #again(isQuiet = false): void {
    this.#openSince = null;
    this.#line?.cancel();
    setTimeout(() => this.#connect(isQuiet), TRY_AGAIN_MS);
  }

  async #finish(): Promise<void> {
    // The service may need as long to process earlier sound as it took to record.
    const behind = this.#sound.length * CHUNK_MS - (Date.now() - this.#openSince!);
    const line = this.#line!;
    try {
      const last = withWords(await line.end(LAST_WORDS_MS + Math.max(0, behind)));
      this.text = this.#afterDone(last) || this.text;
      // The service may have ended its transcript by itself before it received the last word.
      if (this.#isCutShort && this.wordless > 0 && bare(last) === bare(this.#latest)) return this.#again();
      this.host.onBack();
      this.#close(true);
    } catch (failure) {
      if (!this.#latest || (failure as Error).message !== 'timeout') return this.#lost();
      const all = this.#afterDone(this.#latest);
      // If two connections have recognised the same text, it is complete.
      const isWhole = bare(all) === bare(this.#doubted);
      this.#doubted = all;
      if (!isWhole) return this.#again();
      this.text = all;
      this.#close(true);
    }
  }

  /** Called if speech brings no new words. Ends the connection to see whether the service responds, and reconnects. */
  async #doubt(): Promise<void> {
    this.wordless = 0;
    this.#openSince = null;
    const answer = await this.#line!.end(ANSWER_MS).catch(() => null);
    if (this.#isOver) return;
    const hears = answer !== null;
    if (hears) this.#toldAt = Date.now();
    // Noise doesn't have to be sent again, except for its end, which may contain the beginning of a word.
    if (hears && !withWords(answer) && !this.text) this.#sound = this.#sound.slice(-ON_THE_WAY);
    this.host.onDeaf(!hears);
    this.#again(hears);
  }
}
