import { serviceSocket } from '@shared/application/service-socket';
import type { RecordedAudio } from '@shared/ipc/kinds/talk-audio';
import { liveSttUrl } from '@shared/voice/live-messages';
import { LiveStt } from '@shared/voice/live-stt';
import { pcmToWav } from '@shared/voice/pcm';
import { API_URL } from '../../session/addresses';
import { lang } from '../../texts/t';
import { voiceLog } from '../voice-log';
import { type Recorder, recorderNow, setRecording } from './recorder';
import { TalkService } from './service';

const MOST_CHUNKS = 20_000;
const LAST_SOUND_MS = 4000;
const FINAL_TEXT_MS = 15_000;

const wordOf = (error: unknown): string => (error as Error | null)?.message || 'error';

/** Records one press. The sound is streamed to live recognition, and kept for an upload in case that fails. */
export class Recording {
  readonly recorder: Recorder | null = recorderNow();
  readonly service = new TalkService();
  readonly #startedAt = Date.now();
  readonly #chunks: Uint8Array[] = [];
  #live: LiveStt | null = null;
  #text = '';
  #endedAt = 0;
  #ended: ((audio: RecordedAudio | null) => void) | null = null;

  constructor(
    token: string,
    private readonly heard: (text: string) => void,
  ) {
    this.#listenLive(token);
    if (this.recorder) setRecording(this.recorder, true);
  }

  /** The words recognised so far, even if the live connection has broken since. */
  get text(): string {
    return this.#text;
  }

  push(chunk: Uint8Array): void {
    if (this.#chunks.length < MOST_CHUNKS) this.#chunks.push(chunk);
    this.#live?.push(chunk);
  }

  /** Waits for the last sound, unless the page no longer responds. Returns whether anything was recorded. */
  async stop(): Promise<boolean> {
    this.#endedAt = Date.now();
    const { recorder } = this;
    if (!recorder) return false;
    const audio = await new Promise<RecordedAudio | null>((settle) => {
      const late = setTimeout(settle, LAST_SOUND_MS, null);
      this.#ended = (end) => {
        clearTimeout(late);
        settle(end);
      };
      setRecording(recorder, false);
    });
    this.#ended = null;
    return audio !== null || this.#chunks.length > 0;
  }

  /** Called when the page has sent everything; null if it recorded nothing. Ignored unless `stop` waits for it. */
  end(audio: RecordedAudio | null): void {
    this.#ended?.(audio);
  }

  /** Cancels live recognition, because the words aren't needed any more. */
  drop(): void {
    this.#live?.cancel();
    this.#live = null;
  }

  /** Returns the whole text. Can be called again after a failure. */
  async recognise(): Promise<string> {
    const live = this.#live;
    this.#live = null;
    const since = () => Date.now() - this.#endedAt;
    if (live) {
      try {
        const text = await live.end(FINAL_TEXT_MS);
        voiceLog(`talk: final ${since()} ms after release`);
        return text;
      } catch (error) {
        voiceLog(`talk: live final failed (${wordOf(error)}) -> upload`);
      }
    }
    if (this.#chunks.length === 0) return '';
    const text = await this.service.transcribe(pcmToWav(this.#chunks));
    voiceLog(`talk: upload final ${since()} ms after release`);
    return text;
  }

  #listenLive(token: string): void {
    const live = new LiveStt({
      Socket: serviceSocket(),
      url: liveSttUrl(API_URL),
      token,
      lang: lang(),
      onPartial: (text) => this.#partial(text),
      onError: (code) => {
        voiceLog(`talk: live stream lost (${code}) -> upload`);
        this.#live = null;
      },
    });
    this.#live = live;
    live.open().catch((error) => {
      // Live recognition has already been ended or cancelled.
      if (this.#live !== live) return;
      voiceLog(`talk: live stream unavailable (${wordOf(error)}) -> upload`);
      this.#live = null;
    });
  }

  #partial(text: string): void {
    if (!text.trim()) return;
    if (!this.#text) voiceLog(`talk: first word after ${Date.now() - this.#startedAt} ms`);
    this.#text = text;
    this.heard(text);
  }
}
