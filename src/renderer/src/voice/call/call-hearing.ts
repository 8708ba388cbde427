import type { VoiceLanguage } from '../voice-languages';
import { CallError, type CallListening, type Loss, type startCallListening } from './call-listening';
import type { CallFault } from './call-state';
import { joinWords, newWordsTail, wordsNotIn } from './heard-words';

/** A pause this long ends what the person says … */
const TURN_END_MS = 900;
const LOUD = 0.12;
const LOUD_AGAIN_MS = 300;
/** … at the latest so long after their last word, however noisy the room is. */
const LONGEST_TURN_END_MS = 4000;
/** Who was interrupted by the line or the microphone needs a moment to go on. */
const GO_ON_MS = 2500;
/** A line that breaks again so soon is not worth waiting for. One that doesn't come back is tried for as long … */
const BROKEN_AGAIN_MS = 5000;
/** … with so much time between two tries. */
const TRY_AGAIN_MS = 300;
/** When the call is over, nobody waits longer for its last words. */
const LAST_WORDS_MS = 4000;

const NOTHING = Promise.resolve('');

const FAULT_OF: Record<CallError['code'], CallFault> = {
  unavailable: 'connect',
  connect: 'connect',
  'not-allowed': 'denied',
  'audio-capture': 'noMic',
};

interface HearingHost {
  language: VoiceLanguage;
  gated: () => boolean;
  playLevel: () => number;
  deaf: () => boolean;
  onSound: () => void;
  /** Listening began, or starts anew. */
  onChange: () => void;
  /** The line is being made anew, or stands again. */
  onWeak: (weak: boolean) => void;
  onFault: (fault: CallFault) => void;
  /** The person speaks, just now the `fresh` words. False: it was the call's own voice. */
  onWords: (words: string, fresh: string) => boolean;
  /** They had finished `at` that time; empty when nothing is left of it. False when it wasn't meant for the agents. */
  onTurnEnd: (words: string, at: number) => boolean;
  /** All that they said, with words that the service understood only now. */
  onSaid: (words: string) => void;
}

/** What the person has said in one go, while its last words are still awaited. */
interface Turn {
  /** Empty when nothing of it has been understood yet. */
  heard: string;
  /** All of it is known. */
  over: Promise<void>;
}

/** Hears what the person says, turn by turn, over whatever happens to the microphone and the line. */
export class CallHearing {
  #listening: CallListening | null = null;
  /** A new one with every start and stop: a start that was overtaken closes its own microphone. */
  #attempt = new AbortController();
  #lastLoss = Number.NEGATIVE_INFINITY;
  /** The line is away, and being made anew. */
  #isAway = false;
  /** It was made anew as it understood nothing, and neither has the next one so far. It may have been a noise. */
  #isDeaf = false;
  /** The growing transcript, and what of it has been dealt with. */
  #transcript = '';
  #consumed = '';
  /** What they said in this turn before the line or the microphone changed. */
  #before = '';
  /** The same, with what is still recognised of it. */
  #carried: Promise<string> = NOTHING;
  #heardAt = 0;
  /** Sound waits until its chunk is full: the pause after the last word had begun so long before. */
  #quietMs = 0;
  #turnEnd: ReturnType<typeof setTimeout> | undefined;
  /** In their order, until they have gone out. */
  readonly #turns = new Set<Turn>();
  /** Words that came while an agent spoke: they count only if the person goes on. */
  #doubtful = '';
  #newWordAt = 0;

  constructor(
    private readonly host: HearingHost,
    private readonly listen: typeof startCallListening,
  ) {}

  get active(): boolean {
    return this.#listening !== null;
  }

  /** The person is saying something. */
  get inTurn(): boolean {
    return this.#transcript !== '' || this.#before !== '';
  }

  level = (): number => this.#listening?.level() ?? 0;

  async start(): Promise<void> {
    this.#close();
    this.host.onChange();
    const { signal } = this.#attempt;
    const ifMine =
      <Args extends unknown[]>(act: (...args: Args) => void) =>
      (...args: Args) => {
        if (!signal.aborted) act(...args);
      };
    try {
      const listening = await this.listen({
        lang: this.host.language,
        signal,
        gated: this.host.gated,
        playLevel: this.host.playLevel,
        deaf: this.host.deaf,
        onSound: ifMine((quietMs: number) => {
          this.#quietMs = quietMs;
          this.host.onSound();
        }),
        onText: ifMine((text: string) => this.#hear(text)),
        onBack: ifMine(() => {
          this.#isAway = false;
          this.host.onWeak(this.#isDeaf);
          this.#goOn();
        }),
        onLost: ifMine((what: Loss) => this.#lost(what)),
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
    // What else was heard came from an agent.
    const counts = this.#hasWords || !this.#words();
    const rest = this.#listening?.stop(this.#hasWords);
    this.#listening = null;
    if (counts) this.#finishTurn(() => rest);
    this.#close();
  }

  /** The same for good. Settles when all that they said is known. */
  async end(): Promise<void> {
    this.stop();
    const late = new Promise((over) => setTimeout(over, LAST_WORDS_MS));
    await Promise.race([late, Promise.all([...this.#turns].map(({ over }) => over))]);
    this.#closeTurns();
  }

  /** Words of the person are in sight that haven't gone out yet. */
  get #hasWords(): boolean {
    return this.#turnEnd !== undefined || this.#before !== '';
  }

  #words = (): string => joinWords(this.#before, newWordsTail(this.#transcript, this.#consumed));

  #close(): void {
    this.#attempt.abort();
    this.#attempt = new AbortController();
    this.#isAway = this.#isDeaf = false;
    this.#carry(this.#listening?.stop(this.#hasWords));
    this.#listening = null;
  }

  /** A sentence outlives its line and its microphone. `rest`: all that the old line has understood. */
  #carry(rest: Promise<string> | undefined): void {
    const words = this.#hasWords ? this.#words() : '';
    const understood = this.#withRest(rest);
    // What else was heard came from an agent.
    const late = this.#words() ? NOTHING : this.#ifMeant(understood);
    const carried = words ? understood : late;
    clearTimeout(this.#turnEnd);
    this.#turnEnd = undefined;
    this.#transcript = this.#consumed = '';
    this.#before = words;
    this.#carried = carried;
    void carried.then((all) => {
      if (all === words || this.#carried !== carried) return;
      this.#before = all;
      if (this.#turnEnd) this.host.onWords(this.#words(), '');
      else if (this.#listening && !this.#isAway) this.#goOn();
    });
  }

  /** All that they said in this turn. `rest`: the whole of the transcript that ends. */
  async #withRest(rest: Promise<string> | undefined): Promise<string> {
    const [carried, consumed] = [this.#carried, this.#consumed];
    const heard = newWordsTail(this.#transcript, consumed);
    const [before, whole = ''] = await Promise.all([carried, rest]);
    return joinWords(before, newWordsTail(whole, consumed) || heard);
  }

  /** For what was understood only afterwards: it may have come from an agent. */
  async #ifMeant(all: Promise<string>): Promise<string> {
    const at = Date.now();
    const words = await all;
    return words && this.host.onTurnEnd(words, at) ? words : '';
  }

  /** The person is heard again, and may go on with their sentence. */
  #goOn(): void {
    if (!this.#before || this.#turnEnd) return;
    this.host.onWords(this.#before, '');
    this.#awaitPause(GO_ON_MS);
  }

  /** What was heard while an agent `spoke` doesn't count, unless the person has only just said it, or goes on. */
  skip(spoke: string): void {
    if (this.#turnEnd) return;
    this.#doubtful = wordsNotIn(newWordsTail(this.#transcript, this.#consumed), spoke);
    this.#consumed = this.#transcript;
  }

  /** The person tries again: what happened before is forgotten. */
  forgive(): void {
    this.#lastLoss = Number.NEGATIVE_INFINITY;
  }

  #fail(fault: CallFault): void {
    this.#close();
    this.host.onFault(fault);
  }

  #lost(what: Loss): void {
    if (what === 'transcript' && this.#listening) {
      this.#carry(this.#listening.renew());
      return;
    }
    const soon = Date.now() - this.#lastLoss < BROKEN_AGAIN_MS;
    if (what === 'line' && this.#isAway && soon) {
      this.#tryAgain();
      return;
    }
    this.#isDeaf = what === 'hearing';
    const again = !this.#isDeaf && (soon || this.#isAway);
    this.#lastLoss = Date.now();
    if (again) this.#fail(what === 'microphone' ? 'noMic' : 'connect');
    else if (what === 'microphone' || !this.#listening) void this.start();
    else {
      this.#isAway = true;
      this.#carry(this.#listening.renew());
      this.host.onWeak(true);
    }
  }

  #tryAgain(): void {
    const { signal } = this.#attempt;
    setTimeout(() => signal.aborted || void this.#listening?.renew(), TRY_AGAIN_MS);
  }

  #hear(text: string): void {
    const pause = Date.now() - this.#newWordAt;
    if (text !== this.#transcript) this.#newWordAt = Date.now();
    this.#transcript = text;
    this.#isDeaf = false;
    const fresh = newWordsTail(text, this.#consumed);
    const begun = this.#before || pause > TURN_END_MS ? '' : this.#doubtful;
    if (!fresh || !this.host.onWords(joinWords(begun, this.#words()), fresh)) return;
    if (begun) {
      this.#before = begun;
      this.#carried = Promise.resolve(begun);
    }
    this.#doubtful = '';
    this.#awaitPause();
  }

  #awaitPause(ms = TURN_END_MS - this.#quietMs): void {
    this.#heardAt = Date.now();
    clearTimeout(this.#turnEnd);
    this.#turnEnd = setTimeout(() => this.#endTurn(), ms);
  }

  #endTurn(): void {
    if (this.level() > LOUD && Date.now() - this.#heardAt < LONGEST_TURN_END_MS) {
      this.#turnEnd = setTimeout(() => this.#endTurn(), LOUD_AGAIN_MS);
    } else this.#finishTurn(() => this.#listening?.renew());
  }

  /** `rest` ends the transcript and gives the whole of it. */
  #finishTurn(rest: () => Promise<string> | undefined): void {
    clearTimeout(this.#turnEnd);
    this.#turnEnd = undefined;
    const heard = this.#words();
    // Nothing more is heard, and of their last words nothing may have been understood yet.
    const isAwaited = !heard && !this.#listening;
    const isMeant = !isAwaited && this.host.onTurnEnd(heard, Date.now());
    if (isMeant) this.#closeTurns();
    const all = isMeant || isAwaited ? this.#withRest(rest()) : null;
    this.#before = '';
    this.#carried = NOTHING;
    this.#consumed = this.#transcript;
    if (!all) return;
    this.#transcript = this.#consumed = '';
    const words = isMeant ? all : this.#ifMeant(all);
    const turn: Turn = { heard, over: words.then((whole) => this.#closeTurn(turn, whole)) };
    this.#turns.add(turn);
  }

  #closeTurn(turn: Turn, words: string): void {
    if (!this.#turns.has(turn)) return;
    turn.heard = words;
    if (words) this.#closeTurns(turn);
    else this.#turns.delete(turn);
  }

  /** They go out as they were heard, all of them or up to the last. */
  #closeTurns(last?: Turn): void {
    for (const turn of this.#turns) {
      this.#turns.delete(turn);
      if (turn.heard) this.host.onSaid(turn.heard);
      if (turn === last) return;
    }
  }
}
