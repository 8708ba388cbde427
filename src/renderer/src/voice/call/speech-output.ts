import { VoicePlayer } from '@/lib/audio/voice-player';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { callIntro } from './call-phrases';
import type { Emotion } from './emotion';
import { splitSentences } from './speech-text';

const LAST_SPOKEN_LENGTH = 600;
const HEARD_CAPTION_LIMIT = 600;
/** A sentence that takes longer is not worth a silence: the answer can be read. */
const LONGEST_FETCH_MS = 10_000;
const LOOK_AGAIN_MS = 100;

export interface Speaker {
  id: string;
  name: string;
  voice: string | null;
}

interface SpeechItem {
  /** What is said; the caption is what is shown for it. */
  text: string;
  caption: string;
  speaker: Speaker;
  messageId?: string;
  runId?: string;
  emotion?: Emotion | null;
  /** Passes the time: its sound is kept, and nobody misses it when it fails. */
  filler?: boolean;
  audio?: Promise<ArrayBuffer>;
}

interface SpeechOptions extends Pick<SpeechItem, 'messageId' | 'runId' | 'emotion'> {
  /** Says who speaks, unless it was the same one before. */
  announce?: boolean;
}

interface SpeechHost {
  language: VoiceLanguage;
  isGroup: () => boolean;
  /** Nobody begins to speak while the person says something. */
  mustWait: () => boolean;
  onItem: (item: SpeechItem) => void;
  /** Nothing more is to be said; `failed` when an answer could not be read aloud. */
  onDone: (failed: boolean) => void;
}

type Player = Pick<VoicePlayer, 'play' | 'stop' | 'hold' | 'close' | 'loudness' | 'level'>;

/** Says one sentence after the other, each in its agent's voice. */
export class SpeechOutput {
  /** Agents that the person has been told of. */
  readonly announced = new Set<string>();
  /** The last words that were played: what the microphone may have heard. */
  lastSpoken = '';
  /** When it last fell silent, in ms. */
  stoppedAt = Number.NEGATIVE_INFINITY;
  lastSpeaker: string | null = null;
  /** What is said now, or as soon as its sound is there. */
  current: SpeechItem | null = null;
  /** It can really be heard. */
  sounding = false;
  #queue: SpeechItem[] = [];
  /** The current sentence has its sound, so the next one may be fetched. */
  #fetched = false;
  readonly #heard = new Map<string, string>();
  readonly #cache = new Map<string, Promise<ArrayBuffer>>();
  #answers = new AbortController();
  readonly #over = new AbortController();

  constructor(
    private readonly host: SpeechHost,
    private readonly player: Player = new VoicePlayer(),
  ) {}

  get playing(): boolean {
    return this.current !== null;
  }

  get idle(): boolean {
    return !this.current && this.#queue.length === 0;
  }

  /** What of a message the person has heard. */
  heardOf = (messageId: string): string => this.#heard.get(messageId) ?? '';
  loudness = (): number => (this.current ? this.player.loudness() : 0);
  level = (): number => this.player.level();
  hold = (on: boolean): void => this.player.hold(on);

  /** False when there is nothing to say. */
  queue(speaker: Speaker, text: string, { announce, ...about }: SpeechOptions = {}): boolean {
    const sentences = splitSentences(text);
    if (sentences.length === 0) return false;
    const isNew = !this.announced.has(speaker.id) || (announce && this.lastSpeaker !== speaker.id);
    const intro = this.host.isGroup() && isNew ? `${callIntro(speaker.name, this.host.language)} ` : '';
    this.announced.add(speaker.id);
    this.#add(
      sentences.map((caption, i) => ({
        ...about,
        text: i === 0 ? intro + caption : caption,
        caption,
        speaker,
      })),
    );
    return true;
  }

  queueFiller(speaker: Speaker, text: string): void {
    this.#add([{ text, caption: text, speaker, filler: true }]);
  }

  /** Fetches what will be said soon. */
  prepare(speaker: Speaker, text: string): void {
    this.#cached(speaker.voice, text).catch(() => {});
  }

  stop(): void {
    this.#queue = [];
    this.#answers.abort();
    this.#answers = new AbortController();
    if (!this.current) return;
    this.current = null;
    this.#silent();
    this.player.stop();
  }

  end(): void {
    this.stop();
    this.#over.abort();
    this.player.close();
  }

  #add(items: SpeechItem[]): void {
    if (this.#over.signal.aborted) return;
    this.#queue.push(...items);
    if (!this.current) void this.#next(true);
    else this.#fetchNext();
  }

  /** `begins`: it was silent before. */
  async #next(begins = false): Promise<void> {
    const item = this.#queue.shift() ?? null;
    this.current = item;
    this.#fetched = false;
    if (!item) return this.host.onDone(false);
    this.lastSpoken = `${this.lastSpoken} ${item.text}`.trim().slice(-LAST_SPOKEN_LENGTH);
    const isCurrent = () => this.current === item;
    try {
      const audio = await this.#audioOf(item);
      if (!isCurrent()) return;
      this.#fetched = true;
      this.#fetchNext();
      while (begins && isCurrent() && this.host.mustWait())
        await new Promise((look) => setTimeout(look, LOOK_AGAIN_MS));
      if (!isCurrent()) return;
      await this.player.play(audio, isCurrent, () => {
        if (!isCurrent()) return;
        this.#silent();
        void this.#next();
      });
      if (isCurrent()) this.#heardNow(item);
    } catch {
      if (!isCurrent()) return;
      if (item.filler) return this.#next(begins);
      this.stop();
      this.host.onDone(true);
    }
  }

  #silent(): void {
    if (this.sounding) this.stoppedAt = Date.now();
    this.sounding = false;
  }

  #heardNow(item: SpeechItem): void {
    this.sounding = true;
    this.lastSpeaker = item.speaker.id;
    if (item.messageId) {
      const heard = `${this.heardOf(item.messageId)} ${item.caption}`.trim();
      this.#heard.set(item.messageId, heard.slice(0, HEARD_CAPTION_LIMIT));
    }
    this.host.onItem(item);
  }

  #fetchNext(): void {
    const next = this.#queue[0];
    // One that fails is met when its turn comes.
    if (this.#fetched && next) this.#audioOf(next).catch(() => {});
  }

  #audioOf(item: SpeechItem): Promise<ArrayBuffer> {
    item.audio ??= item.filler
      ? this.#cached(item.speaker.voice, item.text)
      : this.#speak(item.speaker.voice, item.text, this.#answers.signal, item.emotion);
    return item.audio;
  }

  #cached(voice: string | null, text: string): Promise<ArrayBuffer> {
    const key = `${voice}|${text}`;
    const known = this.#cache.get(key);
    if (known) return known;
    const audio = this.#speak(voice, text, this.#over.signal);
    this.#cache.set(key, audio);
    audio.catch(() => this.#cache.delete(key));
    return audio;
  }

  async #speak(voice: string | null, text: string, signal: AbortSignal, emotion?: Emotion | null) {
    const limit = { signal, patience: LONGEST_FETCH_MS };
    return getApi()!.speak(text, voice, this.host.language, limit, emotion);
  }
}
