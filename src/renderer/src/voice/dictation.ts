import { Listeners } from 'bolm-ui/listeners';
import { closeMicrophone, isRefused, openMicrophone } from '@/lib/audio/microphone';
import { type PcmCapture, startPcmCapture } from '@/lib/audio/pcm-capture';
import { translate } from '@/lib/texts/translate';
import { tellDictating } from '@/lib/writing';
import { getCallTarget } from './call-target';
import { Deafness } from './deafness';
import { type DictationBlock, dictationBlockReason, mayUseMicrophone } from './dictation-block';
import {
  blockNotice,
  type DictationEnd,
  type DictationNotice,
  deniedNotice,
  endNotice,
  failureNotice,
} from './dictation-notices';
import { openSpeech, type Speech } from './dictation-speech';

const DICTATION_MAX_MS = 120_000;
const TICK_MS = 60;
/** A press so soon after a change was meant for what was there before, or is the second half of a double click. */
const UNSEEN_MS = 500;

/** What a composer gives: where the words go, and what shows the level. */
export interface DictationHost {
  onStart: () => void;
  /** All that was said so far; so many characters at its end may still change. */
  onText: (text: string, unstable: number) => void;
  onCancel: () => void;
  onNotice: (notice: DictationNotice | null) => void;
  /** The person ended it, or it lasted as long as one may. */
  onDone: (hasText: boolean) => void;
  /** From 0 to 1. */
  onLevel: (level: number) => void;
}

export interface DictationView {
  phase: 'idle' | 'starting' | 'recording' | 'transcribing';
  block: DictationBlock | null;
  /** When recording began, in ms. */
  startedAt: number | null;
}

/** One dictation, from the press until its last words stand. */
interface Run {
  /** Ends everything that belongs to it; what still comes is dropped. */
  over: AbortController;
  /** Ends only the listening. */
  deaf: AbortController;
  speech: Speech | null;
  /** Once listening has ended: all of it has been delivered. */
  heard: Promise<void>;
  hasText: boolean;
  end: DictationEnd;
  /** What couldn't be transcribed before. It makes room only for words that can be heard. */
  kept: Run | null;
}

/** Only one composer of the page listens at a time; the keys are for the one that did so last. */
let listening: Dictation | null = null;

export class Dictation {
  readonly #changes = new Listeners('dictation');
  #view: DictationView = { phase: 'idle', block: 'checking', startedAt: null };
  #run: Run | null = null;
  #changedAt = Number.NEGATIVE_INFINITY;
  readonly #deafness = new Deafness();

  constructor(private readonly host: DictationHost) {}

  /** While the person speaks to somebody else, nothing is taken down. */
  readonly deafen = this.#deafness.set;
  readonly hasKeys = (): boolean => listening === this && this.#view.phase !== 'idle';

  readonly subscribe = this.#changes.subscribe;
  readonly view = (): DictationView => this.#view;

  #show(change: Partial<DictationView>): void {
    this.#view = { ...this.#view, ...change };
    tellDictating(this, this.#view.phase !== 'idle');
    this.#changes.tell();
  }

  async recheck(): Promise<DictationBlock | null> {
    const block = await dictationBlockReason();
    if (block !== this.#view.block) this.#show({ block });
    return block;
  }

  toggle(): void {
    const { phase } = this.#view;
    if (performance.now() - this.#changedAt < UNSEEN_MS) return;
    if (phase === 'recording') void this.stop('stopped');
    if (phase !== 'idle') return;
    if (getCallTarget()) {
      this.host.onNotice({ text: translate('voiceChat.dictationInCall') });
      return;
    }
    listening?.leave();
    listening = this;
    this.rebase();
    this.host.onStart();
    void this.#start();
  }

  async #start(): Promise<void> {
    const run: Run = {
      over: new AbortController(),
      deaf: new AbortController(),
      speech: null,
      heard: Promise.resolve(),
      hasText: false,
      end: 'stopped',
      kept: this.#run,
    };
    this.#run = run;
    this.#show({ phase: 'starting', startedAt: null });
    const notice = await this.#listen(run);
    if (this.#run !== run) return;
    if (notice) {
      this.#withdraw(notice);
      return;
    }
    run.kept?.over.abort();
    run.kept = null;
    this.#changedAt = performance.now();
    this.#show({ phase: 'recording', startedAt: Date.now() });
  }

  /** Says why it can't. */
  async #listen(run: Run): Promise<DictationNotice | null> {
    const { signal } = run.over;
    const block = await this.recheck();
    if (block) return blockNotice(block);
    if (!(await mayUseMicrophone())) return deniedNotice();
    if (signal.aborted) return null;
    const opening = openSpeech((text, unstable) => {
      run.hasText = true;
      this.host.onText(text, unstable);
    }, signal);
    try {
      const microphone = await openMicrophone();
      const end = () => closeMicrophone(microphone);
      if (signal.aborted) end();
      run.deaf.signal.addEventListener('abort', end);
      for (const track of microphone.getTracks()) {
        track.onended = () => this.#run === run && void this.stop('interrupted');
      }
      const speech = await opening;
      if (signal.aborted) return null;
      const capture = await startPcmCapture(microphone, (chunk) =>
        speech.push(this.#deafness.holds() ? new Uint8Array(chunk.byteLength) : chunk),
      );
      if (signal.aborted) void capture.stop();
      else this.#record(run, capture, speech);
      return null;
    } catch (failure) {
      return isRefused(failure) ? deniedNotice() : blockNotice('nomic');
    }
  }

  #record(run: Run, capture: PcmCapture, speech: Speech): void {
    run.speech = speech;
    const startedAt = performance.now();
    const timer = setInterval(() => {
      const level = this.#deafness.holds() ? 0 : capture.level();
      this.host.onLevel(level);
      speech.hear(level);
      if (performance.now() - startedAt >= DICTATION_MAX_MS) void this.stop('max');
    }, TICK_MS);
    run.deaf.signal.addEventListener('abort', () => {
      clearInterval(timer);
      run.heard = capture.stop();
      this.host.onLevel(0);
    });
  }

  /** Ends the recording and keeps what was said; one that hasn't begun just ends. */
  async stop(end: DictationEnd): Promise<void> {
    const { phase } = this.#view;
    if (phase === 'starting') this.#withdraw(endNotice(end, false));
    const run = this.#run;
    if (!run || phase !== 'recording') return;
    run.end = end;
    run.deaf.abort();
    await this.#finish(run);
  }

  /** The person speaks elsewhere from here on. What they have said still comes. */
  leave(): void {
    void this.stop('left');
  }

  /** Once more with what was said; when nothing is left of it, the person says it again. */
  retry(): void {
    const run = this.#run;
    if (!run || this.#view.phase !== 'idle') {
      this.toggle();
      return;
    }
    listening?.leave();
    listening = this;
    this.host.onNotice(null);
    void this.#finish(run);
  }

  async #finish(run: Run): Promise<void> {
    this.#show({ phase: 'transcribing' });
    try {
      await run.heard;
      await run.speech!.finish();
    } catch {
      if (this.#run === run) this.#keep();
      return;
    }
    if (this.#run !== run) return;
    this.#changedAt = performance.now();
    this.drop(endNotice(run.end, run.hasText));
    if (run.end === 'stopped' || run.end === 'max') this.host.onDone(run.hasText);
  }

  /** What was said stays, to be tried again. */
  #keep(): void {
    if (listening === this) listening = null;
    this.#changedAt = performance.now();
    this.#show({ phase: 'idle', startedAt: null });
    this.host.onNotice({ ...failureNotice(), kept: true });
  }

  /** The person wants none of it. */
  cancel(): void {
    if (!this.#run) return;
    if (this.#view.phase === 'starting') this.#withdraw(null);
    else this.drop();
    this.host.onCancel();
  }

  /** It hasn't begun, so what was kept before can still be tried again. */
  #withdraw(notice: DictationNotice | null): void {
    const kept = this.#run?.kept;
    if (kept) this.#run!.kept = null;
    this.drop(kept ? { ...(notice ?? failureNotice()), retry: true, kept: true } : notice);
    if (kept) this.#run = kept;
  }

  /** Ends it at once. The words that are shown stay; none follow. */
  drop(notice: DictationNotice | null = null): void {
    const run = this.#run;
    if (!run) return;
    this.#run = null;
    if (listening === this) listening = null;
    run.deaf.abort();
    run.over.abort();
    run.kept?.over.abort();
    this.#show({ phase: 'idle', startedAt: null });
    if (notice) this.host.onNotice(notice);
  }

  rebase(): void {
    this.#run?.speech?.rebase();
  }
}
