import { isSpeechLevel, SPEECH_LEVEL } from '@/lib/audio/voice-gate';
import type { VoiceLanguage } from '../voice-languages';
import { CallError, type CallListening, type startCallListening } from './call-listening';
import type { CallFault } from './call-state';
import { quietAtEnd } from './echo-gate';
import { joinWords, newWordsTail, untilLastSpokenWord } from './heard-words';
import { CHUNK_MS, SpokenTurn, type TranscriptChange } from './spoken-turn';

/** The length of the pause that ends the person's turn. */
const TURN_END_MS = 900;
const LOUD = 0.12;
/** More chunks of clear sound than this may contain words that the service hasn't recognised yet. */
const SPEECH_CHUNKS = 2;
const LOUD_AGAIN_MS = 300;
/** In a noisy room without pauses, the turn ends this long after the last word. */
const LONGEST_TURN_END_MS = 4000;
/** How long the person may take to continue after a disconnect or a change of the microphone. */
const GO_ON_MS = 2500;
/** How long the person may take to continue if they have to find another microphone first. */
const FIND_MICROPHONE_MS = 10_000;
/** The call fails after a disconnect of this length, or if the service or microphone is lost again within this time. */
const BROKEN_AGAIN_MS = 5000;
/** How long the call may wait for the end of a sentence before it reports a lost connection. */
const LONGEST_AWAY_MS = 30_000;
/** A sound that lasts longer than this without a recognised word counts as noise. */
const WORDLESS_MS = 1500;
/** If no words arrive this long after a clear sound, the turn ends, which requests the service's final transcript. */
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
  /** Called when the microphone hears a sound that may be speech, from the person or from the application itself. */
  onSound: () => void;
  /** Called when listening starts or restarts. */
  onChange: () => void;
  /** Reports whether the speech recognition is currently unreachable, or doesn't respond to clear sound. */
  onWeak: (weak: boolean) => void;
  onFault: (fault: CallFault) => void;
  /** Receives the words recognised so far. Returns false if they come from an agent's voice. */
  onWords: (words: string) => boolean;
  /** Called when the person has finished, with the time in ms. Returns false if it was only an agent's voice. */
  onTurnEnd: (words: string, at: number) => boolean;
  /** Receives the complete text of a turn. */
  onSaid: (words: string) => void;
  /** Called when a turn, or the end of it, couldn't be recognised. */
  onNotUnderstood: () => void;
}

/** Recognises what the person says, turn by turn, even if the microphone or the service is lost in between. */
export class CallHearing {
  #listening: CallListening | null = null;
  /** Replaced at every start and stop. This makes a stale start close its own microphone. */
  #attempt = new AbortController();
  #microphoneLostAt = Number.NEGATIVE_INFINITY;
  #turn: SpokenTurn | null = null;
  /** The words that the person has said in this turn, as far as they are recognised. */
  words = '';
  /** The beginning of the turn's text that has already been processed. */
  #consumed = '';
  /** The beginning of the turn's text that surely comes from an agent's voice. */
  #echo = '';
  #newWordAt = 0;
  #turnEnd: ReturnType<typeof setTimeout> | undefined;
  /** When the latest sound began. */
  #soundFrom = Number.NEGATIVE_INFINITY;
  /** When the latest sound was last heard. */
  #soundAt = Number.NEGATIVE_INFINITY;
  #lineLostAt = Number.NEGATIVE_INFINITY;
  /** During a disconnect, the time until which the call waits for a new connection. */
  #waitUntil: number | null = null;
  /** Whether the service has stopped responding to clear sound, and hasn't recognised anything since. */
  #isDeaf = false;
  #allSaid: Promise<void> = Promise.resolve();
  /** Limits how long the call still waits for the last words, because the person is leaving. */
  hurry = (): void => void setTimeout(() => this.#tooLate.abort(), HURRIED_WAIT_MS);
  readonly #tooLate = new AbortController();

  constructor(
    private readonly host: HearingHost,
    private readonly listen: typeof startCallListening,
  ) {}

  get active(): boolean {
    return this.#listening !== null;
  }

  /** Whether the person is speaking, or may have begun to. */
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
          // The last sound of a closed microphone still belongs to the turn in which it was recorded.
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

  /** Stops listening. Words that the person has already said are still recognised. */
  stop(): void {
    this.#finishTurn(this.#close());
  }

  /** Stops listening for good. Resolves once `onSaid` has received all that the person said. */
  async end(): Promise<void> {
    this.stop();
    await this.#allSaid;
  }

  /** Forgets earlier disconnects when the person retries, so that the next one doesn't count as a repeated one. */
  forgive(): void {
    this.#lineLostAt = this.#microphoneLostAt = Number.NEGATIVE_INFINITY;
  }

  /**
   * Ignores what was heard while an agent said the text `spoke`. If the person continues immediately, their words after
   * the agent's last one count nevertheless.
   */
  skip(spoke: string): void {
    if (this.words) return;
    const text = this.#turn?.text ?? '';
    this.#echo = joinWords(this.#consumed, untilLastSpokenWord(newWordsTail(text, this.#consumed), spoke));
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
    // Without words, this is a noise, or the connection is dead. Ending the turn will show which.
    if (!turn.text && isSpeechLevel(chunk)) this.#awaitPause(UNANSWERED_MS);
    const isMidSentence = now - this.#soundAt < TURN_END_MS && now - this.#lineLostAt < LONGEST_AWAY_MS;
    if (this.#waitUntil !== null && now >= this.#waitUntil && !isMidSentence) this.#fail('connect');
    return turn;
  }

  #newTurn(): SpokenTurn {
    const turn: SpokenTurn = new SpokenTurn({
      lang: this.host.language,
      onText: (text, change) => this.#hear(text, change),
      onLost: (begunAt) => this.#lostLine(begunAt),
      onDeaf: (isDeaf) => {
        this.#isDeaf = isDeaf;
        if (isDeaf) clearTimeout(this.#turnEnd);
        this.host.onWeak(isDeaf);
      },
      onBack: () => {
        if (this.#waitUntil === null && !this.#isDeaf) return;
        this.#waitUntil = null;
        // For an earlier turn, `onBack` is called only after a response from the service, so the service works.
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
    // If two connections were open at the same time, losing both counts as one disconnect.
    const isAgain = begunAt > this.#lineLostAt && now - this.#lineLostAt < BROKEN_AGAIN_MS;
    this.#waitUntil = isAgain ? now : now + BROKEN_AGAIN_MS;
    this.#lineLostAt = now;
    // Without a transcript, it isn't known whether the person has finished.
    clearTimeout(this.#turnEnd);
    this.host.onWeak(true);
  }

  /** Gives the person time to continue their sentence once they can be heard again. */
  #goOn(): void {
    if (this.words) this.#awaitPause(GO_ON_MS);
  }

  #hear(text: string, news: TranscriptChange): void {
    const pause = Date.now() - this.#newWordAt;
    if (news === 'new') this.#newWordAt = Date.now();
    if (this.#isDeaf) {
      this.#isDeaf = false;
      this.host.onWeak(this.#waitUntil !== null);
    }
    if (!this.words) {
      // The service may have corrected the text that was already processed.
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
    // The pause began with the last sound, which only arrived once its chunk was full.
    else this.#awaitPause(TURN_END_MS - Math.min(CHUNK_MS, Date.now() - this.#soundAt));
  }

  #awaitPause(ms: number): void {
    clearTimeout(this.#turnEnd);
    this.#turnEnd = setTimeout(() => {
      const level = this.level();
      const goesOn = level > LOUD || (this.#turn?.wordless ?? 0) > SPEECH_CHUNKS;
      const isWordless = Date.now() - this.#newWordAt >= LONGEST_TURN_END_MS;
      // While the service doesn't respond, a sound as loud as speech may be words.
      const isNoise = isWordless && (level <= SPEECH_LEVEL || this.#turn?.isHeard);
      if (goesOn && !isNoise) this.#awaitPause(LOUD_AGAIN_MS);
      else this.#finishTurn();
    }, ms);
  }

  /** Ends the turn. `delivered` is set if the microphone was closed, and resolves once its last sound has arrived. */
  #finishTurn(delivered?: Promise<void>): void {
    clearTimeout(this.#turnEnd);
    const [turn, words, consumed, at] = [this.#turn, this.words, this.#consumed, Date.now()];
    if (!turn) return;
    this.words = '';
    this.#soundFrom = this.#soundAt = Number.NEGATIVE_INFINITY;
    // If `words` is empty, any new text came from an agent.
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
      // Words that were only recognised after the end of the turn may have come from an agent.
      if (!words && all && !this.host.onTurnEnd(all, at)) return;
      // Half a sentence may mean the opposite of the whole. It is sent only if the person has left and can't repeat it.
      if (!isWhole && !this.#tooLate.signal.aborted) this.host.onNotUnderstood();
      else if (all) this.host.onSaid(all);
    })();
  }
}
