import { LiveStt } from '@shared/voice/live-stt';
import { unstableLength } from '@/lib/audio/transcript';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { SpeechUploads } from './speech-uploads';
import { SpokenText } from './spoken-text';

const FINAL_TIMEOUT_MS = 25_000;
/** A service that ends each line sooner hears nothing that way. */
const SHORTEST_LINE_MS = 1000;

/** All that was said since the person typed last; so many characters at its end may still change. */
type OnText = (text: string, unstable: number) => void;

/** Where a dictation's sound becomes text. */
export interface Speech {
  push: (chunk: Uint8Array) => void;
  /** How loud it is now. */
  hear: (level: number) => void;
  /** Nothing more is said: settles with the last words. After a failure it can be asked for them again. */
  finish: () => Promise<void>;
  /** Text that still comes follows what the person has typed. */
  rebase: () => void;
}

/**
 * Streams what is said where the service takes streams, and uploads it piece by piece where it doesn't. The sound is
 * kept until it is text: when the stream breaks, all of it is uploaded. The signal ends it at any time.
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
  /** Opens a line, which hears from now on. */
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
