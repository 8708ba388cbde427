import type { VoiceLanguage } from '../voice-languages';
import { CallError, type CallListening, type Loss, type startCallListening } from './call-listening';
import type { CallFault } from './call-state';
import { joinWords, newWordsTail } from './heard-words';

/** A pause this long ends what the person says … */
const TURN_END_MS = 900;
const LOUD = 0.12;
const LOUD_AGAIN_MS = 300;
/** … at the latest so long after their last word, however noisy the room is. */
const LONGEST_TURN_END_MS = 4000;
/** Who was interrupted by the line or the microphone needs a moment to go on. */
const GO_ON_MS = 2500;
/** A line that breaks again so soon is not worth waiting for. */
const BROKEN_AGAIN_MS = 5000;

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
  /** They have finished; empty when nothing is left of it. False when it wasn't meant for the agents. */
  onTurnEnd: (words: string) => boolean;
  /** All that they said, with words that the service understood only now. */
  onSaid: (words: string) => void;
}

/** Hears what the person says, turn by turn, over whatever happens to the microphone and the line. */
export class CallHearing {
  #listening: CallListening | null = null;
  /** A new one with every start and stop: a start that was overtaken closes its own microphone. */
  #attempt = new AbortController();
  #lastLoss = Number.NEGATIVE_INFINITY;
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
  /** Takes the last turn as it was heard, if its last words are still awaited. */
  #closeTurn = () => {};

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
          this.host.onWeak(false);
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
    const said = this.#hasWords;
    const rest = this.#listening?.stop(said);
    this.#listening = null;
    if (said) this.#finishTurn(() => rest);
    this.#close();
  }

  /** What is still awaited of their last words is given up. */
  end(): void {
    this.stop();
    this.#closeTurn();
  }

  /** Words of the person are in sight that haven't gone out yet. */
  get #hasWords(): boolean {
    return this.#turnEnd !== undefined || this.#before !== '';
  }

  #words = (): string => joinWords(this.#before, newWordsTail(this.#transcript, this.#consumed));

  #close(): void {
    this.#attempt.abort();
    this.#attempt = new AbortController();
    this.#carry(this.#listening?.stop(this.#hasWords));
    this.#listening = null;
  }

  /** A sentence outlives its line and its microphone. `rest`: all that the old line has understood. */
  #carry(rest: Promise<string> | undefined): void {
    const goesOn = this.#hasWords;
    const words = goesOn ? this.#words() : '';
    const carried = this.#withRest(rest);
    clearTimeout(this.#turnEnd);
    this.#turnEnd = undefined;
    this.#transcript = this.#consumed = '';
    this.#before = words;
    this.#carried = goesOn ? carried : NOTHING;
    void this.#carried.then((all) => {
      if (all === words || !words || this.#before !== words) return;
      this.#before = all;
      if (this.#turnEnd) this.host.onWords(this.#words(), '');
    });
  }

  /** All that they said in this turn. `rest`: the whole of the transcript that ends. */
  async #withRest(rest: Promise<string> | undefined): Promise<string> {
    const [carried, consumed] = [this.#carried, this.#consumed];
    const heard = newWordsTail(this.#transcript, consumed);
    const [before, whole = ''] = await Promise.all([carried, rest]);
    return joinWords(before, newWordsTail(whole, consumed) || heard);
  }

  /** The person is heard again, and may go on with their sentence. */
  #goOn(): void {
    if (!this.#before || this.#turnEnd) return;
    this.host.onWords(this.#before, '');
    this.#awaitPause(GO_ON_MS);
  }

  /** What was heard so far doesn't count, unless the person has only just said it. */
  skip(): void {
    if (!this.#turnEnd) this.#consumed = this.#transcript;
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
    const again = Date.now() - this.#lastLoss < BROKEN_AGAIN_MS;
    this.#lastLoss = Date.now();
    if (again) this.#fail(what === 'line' ? 'connect' : 'noMic');
    else if (what === 'microphone' || !this.#listening) void this.start();
    else {
      this.#carry(this.#listening?.renew());
      this.host.onWeak(true);
    }
  }

  #hear(text: string): void {
    this.#transcript = text;
    const fresh = newWordsTail(text, this.#consumed);
    if (fresh && this.host.onWords(this.#words(), fresh)) this.#awaitPause();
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
    const isMeant = this.host.onTurnEnd(heard);
    if (isMeant) this.#closeTurn();
    const all = isMeant ? this.#withRest(rest()) : NOTHING;
    this.#before = '';
    this.#carried = NOTHING;
    this.skip();
    if (!isMeant) return;
    let open = true;
    const close = (words = heard) => {
      if (open) this.host.onSaid(words);
      open = false;
    };
    this.#closeTurn = close;
    this.#transcript = this.#consumed = '';
    void all.then(close);
  }
}
