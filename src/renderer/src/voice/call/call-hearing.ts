import { isClear, SPEECH_LEVEL } from '@/lib/audio/voice-gate';
import type { VoiceLanguage } from '../voice-languages';
import { CallError, type CallListening, type startCallListening } from './call-listening';
import type { CallFault } from './call-state';
import { quietAtEnd } from './echo-gate';
import { joinWords, newWordsTail, untilLastOf } from './heard-words';
import { CHUNK_MS, type News, SpokenTurn } from './spoken-turn';

/** A pause this long ends what the person says … */
const TURN_END_MS = 900;
const LOUD = 0.12;
/** So much clear sound may hold words that the service hasn't understood yet. */
const SPEECH_CHUNKS = 2;
const LOUD_AGAIN_MS = 300;
/** … at the latest so long after their last word, however noisy the room is. */
const LONGEST_TURN_END_MS = 4000;
/** Who was interrupted by the line or the microphone needs a moment to go on … */
const GO_ON_MS = 2500;
/** … and longer to find another microphone. */
const FIND_MICROPHONE_MS = 10_000;
/** A line that breaks again so soon, or stays away for so long, is not worth waiting for … */
const BROKEN_AGAIN_MS = 5000;
/** … but nobody is cut off in the middle of a sentence, unless it is a very long one. */
const LONGEST_AWAY_MS = 30_000;
/** After so long, what was heard is a noise, not the beginning of a word. */
const WORDLESS_MS = 1500;
/** After so long, the service is asked what it was. */
const UNANSWERED_MS = 3000;
const HURRIED_WAIT_MS = 4000;

const FAULT_OF: Record<CallError['code'], CallFault> = {
  unavailable: 'connect',
  'not-allowed': 'denied',
  'audio-capture': 'noMic',
};

interface HearingHost {
  language: VoiceLanguage;
  gated: () => boolean;
  playLevel: () => number;
  deaf: () => boolean;
  /** Something loud was heard that may hold words: the person, or what the application says. */
  onSound: () => void;
  /** Listening began, or starts anew. */
  onChange: () => void;
  /** The line is being made anew, or stands again. */
  onWeak: (weak: boolean) => void;
  onFault: (fault: CallFault) => void;
  /** The person speaks. False: it was the call's own voice. */
  onWords: (words: string) => boolean;
  /** They had finished `at` that time; empty when nothing is left of it. False when it wasn't meant for the agents. */
  onTurnEnd: (words: string, at: number) => boolean;
  /** All that they said. */
  onSaid: (words: string) => void;
  /** The end of it could not be understood, or nothing at all. */
  onNotUnderstood: () => void;
}

/** Hears what the person says, turn by turn, over whatever happens to the microphone and the line. */
export class CallHearing {
  #listening: CallListening | null = null;
  /** A new one with every start and stop: a start that was overtaken closes its own microphone. */
  #attempt = new AbortController();
  #microphoneLostAt = Number.NEGATIVE_INFINITY;
  #turn: SpokenTurn | null = null;
  /** What they have said in this turn, as far as it is known and meant for the agents. */
  words = '';
  /** What of the turn's text has been dealt with, and what of that the person surely hasn't said. */
  #consumed = '';
  #echo = '';
  #newWordAt = 0;
  #turnEnd: ReturnType<typeof setTimeout> | undefined;
  /** When the latest sound began, and when it was last heard. */
  #soundFrom = Number.NEGATIVE_INFINITY;
  #soundAt = Number.NEGATIVE_INFINITY;
  #lineLostAt = Number.NEGATIVE_INFINITY;
  /** While the line is away: so long it is waited for. */
  #waitUntil: number | null = null;
  /** The service understood nothing, and hasn't since. It may have been a noise. */
  #isDeaf = false;
  #allSaid: Promise<void> = Promise.resolve();
  /** The person leaves: what isn't understood soon can't go out in their name any more. */
  hurry = (): void => void setTimeout(() => this.#tooLate.abort(), HURRIED_WAIT_MS);
  readonly #tooLate = new AbortController();

  constructor(
    private readonly host: HearingHost,
    private readonly listen: typeof startCallListening,
  ) {}

  get active(): boolean {
    return this.#listening !== null;
  }

  /** The person says something, or may have begun to. */
  get speaks(): boolean {
    return this.words !== '' || Date.now() - this.#soundFrom < WORDLESS_MS;
  }

  level = (): number => this.#listening?.level() ?? 0;

  async start(): Promise<void> {
    void this.#close();
    this.host.onChange();
    const { signal } = this.#attempt;
    this.#turn ??= this.#newTurn();
    let turn = this.#turn;
    try {
      const listening = await this.listen({
        signal,
        gated: this.host.gated,
        playLevel: this.host.playLevel,
        deaf: this.host.deaf,
        onSound: (chunk) => {
          // What a closed microphone still tells was said before.
          if (signal.aborted) turn.push(chunk);
          else turn = this.#record(chunk);
        },
        onLost: () => this.#lostMicrophone(),
      });
      if (signal.aborted) return void listening.stop();
      this.#listening = listening;
      this.host.onChange();
      this.#goOn();
    } catch (failure) {
      if (!signal.aborted) this.#fail(failure instanceof CallError ? FAULT_OF[failure.code] : 'connect');
    }
  }

  /** The person wants to be heard no more. What they have said until then still counts. */
  stop(): void {
    this.#finishTurn(this.#close());
  }

  /** The same for good. Settles when all that they said has gone out. */
  async end(): Promise<void> {
    this.stop();
    await this.#allSaid;
  }

  /** The person tries again: what happened before is forgotten. */
  forgive(): void {
    this.#lineLostAt = this.#microphoneLostAt = Number.NEGATIVE_INFINITY;
  }

  /** What was heard while an agent `spoke` doesn't count, unless the person has only just said it, and goes on. */
  skip(spoke: string): void {
    if (this.words) return;
    const text = this.#turn?.text ?? '';
    this.#echo = joinWords(this.#consumed, untilLastOf(newWordsTail(text, this.#consumed), spoke));
    this.#consumed = text;
  }

  #close(): Promise<void> | undefined {
    this.#attempt.abort();
    this.#attempt = new AbortController();
    this.#waitUntil = null;
    this.#isDeaf = false;
    const delivered = this.#listening?.stop();
    this.#listening = null;
    return delivered;
  }

  #fail(fault: CallFault): void {
    const delivered = this.#close();
    if (fault === 'connect') this.#finishTurn(delivered);
    else this.#awaitPause(FIND_MICROPHONE_MS);
    this.host.onFault(fault);
  }

  #lostMicrophone(): void {
    const soon = Date.now() - this.#microphoneLostAt < BROKEN_AGAIN_MS;
    this.#microphoneLostAt = Date.now();
    if (this.words) this.#awaitPause(FIND_MICROPHONE_MS);
    if (soon) this.#fail('noMic');
    else void this.start();
  }

  #record(chunk: Uint8Array): SpokenTurn {
    this.#turn ??= this.#newTurn();
    const turn = this.#turn;
    turn.push(chunk);
    const now = Date.now();
    const quietMs = quietAtEnd(chunk);
    if (quietMs !== null) {
      const at = now - quietMs;
      if (at - this.#soundAt > WORDLESS_MS) this.#soundFrom = at;
      this.#soundAt = at;
      this.host.onSound();
    }
    // Was it a noise, or does the line only seem to stand?
    if (!turn.text && isClear(chunk)) this.#awaitPause(UNANSWERED_MS);
    const isMidSentence = now - this.#soundAt < TURN_END_MS && now - this.#lineLostAt < LONGEST_AWAY_MS;
    if (this.#waitUntil !== null && now >= this.#waitUntil && !isMidSentence) this.#fail('connect');
    return turn;
  }

  #newTurn(): SpokenTurn {
    const turn: SpokenTurn = new SpokenTurn({
      lang: this.host.language,
      onText: (text, news) => this.#hear(text, news),
      onLost: (begunAt) => this.#lostLine(begunAt),
      onDeaf: (isDeaf) => {
        this.#isDeaf = isDeaf;
        if (isDeaf) clearTimeout(this.#turnEnd);
        this.host.onWeak(isDeaf);
      },
      onBack: () => {
        if (this.#waitUntil === null && !this.#isDeaf) return;
        this.#waitUntil = null;
        // Asked what it was, the service has answered: it was a noise.
        if (turn !== this.#turn) this.#isDeaf = false;
        this.host.onWeak(this.#isDeaf);
        this.#goOn();
      },
    });
    return turn;
  }

  #lostLine(begunAt: number): void {
    if (this.#waitUntil !== null || !this.#listening) return;
    const now = Date.now();
    // Two lines that stood at the same time broke only once.
    const isAgain = begunAt > this.#lineLostAt && now - this.#lineLostAt < BROKEN_AGAIN_MS;
    this.#waitUntil = isAgain ? now : now + BROKEN_AGAIN_MS;
    this.#lineLostAt = now;
    // Nobody knows whether they have finished.
    clearTimeout(this.#turnEnd);
    this.host.onWeak(true);
  }

  /** The person is heard again, and may go on with their sentence. */
  #goOn(): void {
    if (this.words) this.#awaitPause(GO_ON_MS);
  }

  #hear(text: string, news: News): void {
    const pause = Date.now() - this.#newWordAt;
    if (news === 'new') this.#newWordAt = Date.now();
    if (this.#isDeaf) {
      this.#isDeaf = false;
      this.host.onWeak(this.#waitUntil !== null);
    }
    if (!this.words) {
      // What was dealt with may have been corrected since.
      if (!newWordsTail(text, this.#consumed)) this.#consumed = text;
      if (!newWordsTail(text, this.#echo)) this.#echo = text;
    }
    if (!newWordsTail(text, this.#consumed) || !(this.words || news)) return;
    if (!this.words) this.#consumed = this.#echo = pause > TURN_END_MS ? this.#consumed : this.#echo;
    const words = newWordsTail(text, this.#consumed);
    if (!this.host.onWords(words)) return;
    this.words = words;
    if (!news) return;
    if (!this.#listening) this.#awaitPause(FIND_MICROPHONE_MS);
    else if (news === 'again') this.#awaitPause(GO_ON_MS);
    // The pause began with their last sound, which waited until its chunk was full.
    else this.#awaitPause(TURN_END_MS - Math.min(CHUNK_MS, Date.now() - this.#soundAt));
  }

  #awaitPause(ms: number): void {
    clearTimeout(this.#turnEnd);
    this.#turnEnd = setTimeout(() => {
      const level = this.level();
      const goesOn = level > LOUD || (this.#turn?.wordless ?? 0) > SPEECH_CHUNKS;
      const isWordless = Date.now() - this.#newWordAt >= LONGEST_TURN_END_MS;
      // What is as loud as speech may be words while the service doesn't hear.
      const isNoise = isWordless && (level <= SPEECH_LEVEL || this.#turn?.isHeard);
      if (goesOn && !isNoise) this.#awaitPause(LOUD_AGAIN_MS);
      else this.#finishTurn();
    }, ms);
  }

  /** `delivered`: the microphone has been closed, and has told all by then. */
  #finishTurn(delivered?: Promise<void>): void {
    clearTimeout(this.#turnEnd);
    const [turn, words, consumed, at] = [this.#turn, this.words, this.#consumed, Date.now()];
    if (!turn) return;
    this.words = '';
    this.#soundFrom = this.#soundAt = Number.NEGATIVE_INFINITY;
    // What else was heard came from an agent.
    const isMeant = words ? this.host.onTurnEnd(words, at) : !newWordsTail(turn.text, consumed);
    this.#consumed = this.#echo = turn.text;
    if (!isMeant && this.#listening) return;
    this.#turn = null;
    this.#consumed = this.#echo = '';
    if (!isMeant) return void turn.cancel();
    this.#tooLate.signal.addEventListener('abort', turn.giveUp);
    const over = turn.end(delivered);
    const before = this.#allSaid;
    this.#allSaid = (async () => {
      const isWhole = await over;
      await before;
      const all = newWordsTail(turn.text, consumed);
      // What was understood only afterwards may have come from an agent.
      if (!words && all && !this.host.onTurnEnd(all, at)) return;
      // Half a sentence may say the opposite of the whole. Only who has left can't say it again.
      if (!isWhole && !this.#tooLate.signal.aborted) this.host.onNotUnderstood();
      else if (all) this.host.onSaid(all);
    })();
  }
}
