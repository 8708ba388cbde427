import { LiveStt } from '@shared/voice/live-stt';
import { unstableLength } from '@/lib/audio/transcript';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { SpeechUploads } from './speech-uploads';
import { SpokenText } from './spoken-text';

const FINAL_TIMEOUT_MS = 25_000;
/** If the service ends a stream sooner than this, streaming doesn't work, and the sound is uploaded instead. */
const SHORTEST_LINE_MS = 1000;

/** Receives everything said since the person last typed. The last `unstable` characters may still change. */
type OnText = (text: string, unstable: number) => void;

/** Turns the sound of a dictation into text. */
export interface Speech {
  push: (chunk: Uint8Array) => void;
  /** Receives the current loudness, from 0 to 1, which shows where the recording can be cut. */
  hear: (level: number) => void;
  /** Ends the recording, and resolves once all of it is text. If it fails, it can be called again. */
  finish: () => Promise<void>;
  /** Must be called when the person has typed. Later texts begin after the words that were already shown. */
  rebase: () => void;
}

/**
 * Streams speech to the service, or uploads it in pieces if the service doesn't support streams. The sound is kept
 * until it is text: if the stream breaks, all of it is uploaded. Aborting the signal drops everything.
 */
export async function openSpeech(onText: OnText, signal: AbortSignal): Promise<Speech> {
  const text = new SpokenText();
  const show = (words: string, unstable: number) => {
    if (words && !signal.aborted) onText(words, Math.min(unstable, words.length));
  };
  const uploads = new SpeechUploads((place, piece) => show(text.put(place, piece), 0), signal);
  const address = await getApi()?.transcribeStream();
  let live: LiveStt | null = null;
  const broke = () => {
    live = null;
    text.startAgain();
  };
  /** Opens a stream, which receives the sound from now on. */
  const listen = async () => {
    if (!address || signal.aborted) return;
    const since = Date.now();
    live = new LiveStt({
      Socket: WebSocket,
      ...address,
      lang: currentLang(),
      onPartial: (transcript, stable) => show(text.grow(transcript), unstableLength(transcript, stable)),
      onFinal(transcript) {
        show(text.end(transcript), 0);
        if (Date.now() - since > SHORTEST_LINE_MS) void listen();
        else broke();
      },
      onError: broke,
    });
    await live.open().catch(broke);
  };
  signal.addEventListener('abort', () => live?.cancel());
  await listen();
  return {
    push(chunk) {
      uploads.push(chunk);
      live?.push(chunk);
    },
    hear: (level) => uploads.hear(level, live === null),
    async finish() {
      try {
        if (live) return show(text.grow(await live.end(FINAL_TIMEOUT_MS)), 0);
      } catch {
        broke();
      }
      await uploads.finish();
    },
    rebase: () => text.rebase(),
  };
}
