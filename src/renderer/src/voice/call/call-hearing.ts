import type { VoiceLanguage } from '../voice-languages';
import { CallError, type CallListening, type Loss, type startCallListening } from './call-listening';
import type { CallFault } from './call-state';
import { newWordsTail } from './heard-words';

/** A pause this long ends what the person says … */
const TURN_END_MS = 900;
const LOUD = 0.12;
const LOUD_AGAIN_MS = 300;
/** … at the latest so long after their last word, however noisy the room is. */
const LONGEST_TURN_END_MS = 4000;
/** A line that breaks again so soon is not worth waiting for. */
const BROKEN_AGAIN_MS = 5000;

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
  /** Listening began, or starts anew. */
  onChange: () => void;
  /** The line is being made anew, or stands again. */
  onWeak: (weak: boolean) => void;
  onFault: (fault: CallFault) => void;
  /** The person speaks. False: it was the call's own voice. */
  onWords: (words: string) => boolean;
  /** They have finished; empty when nothing is left of it. False when it wasn't meant for the agents. */
  onTurnEnd: (words: string) => boolean;
  /** All that they said, with words that the service understood only now. */
  onSaid: (words: string) => void;
}

/** Hears what the person says, turn by turn, over whatever happens to the microphone and the line. */
export class CallHearing {
  #listening: CallListening | null = null;
  /** Grows with every start and stop: a start that was overtaken closes its own microphone. */
  #attempt = 0;
  #lastLoss = Number.NEGATIVE_INFINITY;
  /** The growing transcript, and what of it has been dealt with. */
  #transcript = '';
  #consumed = '';
  #heardAt = 0;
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
    return this.#transcript !== '';
  }

  level = (): number => this.#listening?.level() ?? 0;

  async start(): Promise<void> {
    this.stop();
    this.host.onChange();
    const mine = this.#attempt;
    const ifMine =
      <Args extends unknown[]>(act: (...args: Args) => void) =>
      (...args: Args) => {
        if (mine === this.#attempt) act(...args);
      };
    try {
      const listening = await this.listen({
        lang: this.host.language,
        gated: this.host.gated,
        playLevel: this.host.playLevel,
        onText: ifMine((text: string) => this.#hear(text)),
        onBack: ifMine(() => this.host.onWeak(false)),
        onLost: ifMine((what: Loss) => this.#lost(what)),
      });
      if (mine !== this.#attempt) return listening.stop();
      this.#listening = listening;
      this.host.onChange();
    } catch (failure) {
      if (mine === this.#attempt)
        this.#fail(failure instanceof CallError ? FAULT_OF[failure.code] : 'connect');
    }
  }

  stop(): void {
    this.#closeTurn();
    this.#attempt += 1;
    this.#listening?.stop();
    this.#listening = null;
    clearTimeout(this.#turnEnd);
    this.#turnEnd = undefined;
    this.#transcript = this.#consumed = '';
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
    this.stop();
    this.host.onFault(fault);
  }

  #lost(what: Loss): void {
    const again = Date.now() - this.#lastLoss < BROKEN_AGAIN_MS;
    this.#lastLoss = Date.now();
    if (again) this.#fail(what === 'line' ? 'connect' : 'noMic');
    else if (what === 'microphone') void this.start();
    else {
      this.#transcript = this.#consumed = '';
      void this.#listening?.renew();
      this.host.onWeak(true);
    }
  }

  #hear(text: string): void {
    this.#transcript = text;
    const words = newWordsTail(text, this.#consumed);
    if (!words || !this.host.onWords(words)) return;
    this.#heardAt = Date.now();
    clearTimeout(this.#turnEnd);
    this.#turnEnd = setTimeout(() => this.#endTurn(), TURN_END_MS);
  }

  #endTurn(): void {
    if (this.level() > LOUD && Date.now() - this.#heardAt < LONGEST_TURN_END_MS) {
      this.#turnEnd = setTimeout(() => this.#endTurn(), LOUD_AGAIN_MS);
      return;
    }
    this.#turnEnd = undefined;
    const before = this.#consumed;
    const heard = newWordsTail(this.#transcript, before);
    this.skip();
    if (!this.host.onTurnEnd(heard)) return;
    this.#closeTurn();
    let open = true;
    const close = (words = heard) => {
      if (open) this.host.onSaid(words);
      open = false;
    };
    this.#closeTurn = close;
    this.#transcript = this.#consumed = '';
    void this.#listening?.renew().then((whole) => close(newWordsTail(whole, before) || heard));
  }
}
