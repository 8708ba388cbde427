import { Listeners } from 'bolm-ui/listeners';
import { closeMicrophone, isRefused, openMicrophone } from '@/lib/audio/microphone';
import { type PcmCapture, startPcmCapture } from '@/lib/audio/pcm-capture';
import { translate } from '@/lib/texts/translate';
import { setDictating } from '@/lib/writing';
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
/** How long clicks are ignored after the dictation's state has changed: they were meant for the previous state. */
const UNSEEN_MS = 500;

/** The callbacks of a composer, which inserts the words and shows the loudness. */
export interface DictationCallbacks {
  onStart: () => void;
  /** Receives everything said since the person last typed. The last `unstable` characters may still change. */
  onText: (text: string, unstable: number) => void;
  onCancel: () => void;
  onNotice: (notice: DictationNotice | null) => void;
  /** Called when the person has ended the dictation, or when it has reached its maximum length. */
  onDone: (hasText: boolean) => void;
  /** Receives the loudness, from 0 to 1. */
  onLevel: (level: number) => void;
}

export interface DictationView {
  phase: 'idle' | 'starting' | 'recording' | 'transcribing';
  block: DictationBlock | null;
  /** When recording began, in ms. */
  startedAt: number | null;
}

/** One dictation, from the click until its last words are in the field. */
interface Run {
  /** Aborts the whole dictation. Words that arrive later are dropped. */
  over: AbortController;
  /** Ends only the recording, and lets the transcription continue. */
  deaf: AbortController;
  speech: Speech | null;
  /** Set when the recording ends. Resolves once all of its sound has been delivered. */
  heard: Promise<void>;
  hasText: boolean;
  end: DictationEnd;
  /** An earlier dictation that couldn't be transcribed. It is dropped only once this one really records. */
  kept: Run | null;
}

/** The dictation that was started last. Only this one may record, and keyboard shortcuts apply to it. */
let listening: Dictation | null = null;

export class Dictation {
  readonly #changes = new Listeners('dictation');
  #view: DictationView = { phase: 'idle', block: 'checking', startedAt: null };
  #run: Run | null = null;
  #changedAt = Number.NEGATIVE_INFINITY;
  readonly #deafness = new Deafness();

  constructor(private readonly host: DictationCallbacks) {}

  /** Ignores the microphone while the person speaks to another agent by push-to-talk. */
  readonly deafen = this.#deafness.set;
  readonly hasKeys = (): boolean => listening === this && this.#view.phase !== 'idle';

  readonly subscribe = this.#changes.subscribe;
  readonly view = (): DictationView => this.#view;

  #show(change: Partial<DictationView>): void {
    this.#view = { ...this.#view, ...change };
    setDictating(this, this.#view.phase !== 'idle');
    this.#changes.notify();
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

  /** Starts recording. Returns a notice if that isn't possible. */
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

  /** Ends the recording and transcribes the rest of it. A dictation that is still starting is withdrawn. */
  async stop(end: DictationEnd): Promise<void> {
    const { phase } = this.#view;
    if (phase === 'starting') this.#withdraw(endNotice(end, false));
    const run = this.#run;
    if (!run || phase !== 'recording') return;
    run.end = end;
    run.deaf.abort();
    await this.#finish(run);
  }

  /** Ends the recording because the person now speaks elsewhere. The last words are still transcribed. */
  leave(): void {
    void this.stop('left');
  }

  /** Transcribes the kept recording again. Without one, starts a new dictation. */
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

  /** Keeps the recording after a failed transcription, so that the person can retry. */
  #keep(): void {
    if (listening === this) listening = null;
    this.#changedAt = performance.now();
    this.#show({ phase: 'idle', startedAt: null });
    this.host.onNotice({ ...failureNotice(), kept: true });
  }

  /** Discards the dictation and its words. */
  cancel(): void {
    if (!this.#run) return;
    if (this.#view.phase === 'starting') this.#withdraw(null);
    else this.drop();
    this.host.onCancel();
  }

  /** Ends a dictation that isn't recording yet. If an earlier recording was kept, it can still be retried. */
  #withdraw(notice: DictationNotice | null): void {
    const kept = this.#run?.kept;
    if (kept) this.#run!.kept = null;
    this.drop(kept ? { ...(notice ?? failureNotice()), retry: true, kept: true } : notice);
    if (kept) this.#run = kept;
  }

  /** Ends the dictation immediately. Words that are already in the field stay, but no more follow. */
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
