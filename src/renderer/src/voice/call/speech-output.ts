import { VoicePlayer } from '@/lib/audio/voice-player';
import { getApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { callIntro } from './call-phrases';
import type { Emotion } from './emotion';
import { splitSentences } from './speech-text';

const LAST_SPOKEN_LENGTH = 600;
const HEARD_CAPTION_LIMIT = 600;
/** How long to wait for the sound of a sentence. After that, the person has to read the answer. */
const LONGEST_FETCH_MS = 10_000;
const LOOK_AGAIN_MS = 100;

export interface Speaker {
  id: string;
  name: string;
  voice: string | null;
}

interface SpeechItem {
  /** The text that is read aloud. */
  text: string;
  /** The text that is shown while the sentence is read aloud, without the agent's introduction of itself. */
  caption: string;
  speaker: Speaker;
  messageId?: string;
  runId?: string;
  emotion?: Emotion | null;
  /** Whether the sentence only fills a silence. Its sound is cached, and it is skipped if the sound can't be loaded. */
  filler?: boolean;
  audio?: Promise<ArrayBuffer>;
}

interface SpeechOptions extends Pick<SpeechItem, 'messageId' | 'runId' | 'emotion'> {
  /** In a call with several agents, makes the agent introduce itself again if another one spoke last. */
  announce?: boolean;
}

interface SpeechHost {
  language: VoiceLanguage;
  isGroup: () => boolean;
  /** Returns whether an agent has to wait before it begins, because the person is speaking. */
  mustWait: () => boolean;
  onItem: (item: SpeechItem) => void;
  /** Called when nothing more is left to say. `failed` is true if an answer couldn't be read aloud. */
  onDone: (failed: boolean) => void;
}

type Player = Pick<VoicePlayer, 'play' | 'stop' | 'hold' | 'close' | 'loudness' | 'level'>;

/** Reads sentences aloud one after the other, each in its agent's voice. */
export class SpeechOutput {
  /** Ids of the agents that have already introduced themselves. */
  readonly announced = new Set<string>();
  /** The latest words that were read aloud, which the microphone may have heard. */
  lastSpoken = '';
  /** When the last sentence stopped sounding, in ms. */
  stoppedAt = Number.NEGATIVE_INFINITY;
  lastSpeaker: string | null = null;
  /** The sentence that is playing, or that plays as soon as its sound has loaded. */
  current: SpeechItem | null = null;
  /** Whether the current sentence is already audible. */
  sounding = false;
  #queue: SpeechItem[] = [];
  /** Whether the sound of the current sentence has loaded. Only then is the next one loaded. */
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

  /** Returns the part of a message that the person has heard. */
  heardOf = (messageId: string): string => this.#heard.get(messageId) ?? '';
  loudness = (): number => (this.current ? this.player.loudness() : 0);
  level = (): number => this.player.level();
  hold = (on: boolean): void => this.player.hold(on);

  /** Adds a text to the queue. Returns false if it contains nothing to say. */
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

  /** Loads the sound of a phrase that an agent may say soon. */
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

  /** Plays the next sentence. `begins` is true if no agent was speaking before. */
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
    // A failure is handled when the sentence's turn comes.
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
    const limit = { signal, timeoutMs: LONGEST_FETCH_MS };
    return getApi()!.speak(text, voice, this.host.language, limit, emotion);
  }
}
