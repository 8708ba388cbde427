import { LiveStt } from '@shared/voice/live-stt';
import { unstableLength } from '@/lib/audio/transcript';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { SpeechUploads } from './speech-uploads';
import { SpokenText } from './spoken-text';

const FINAL_TIMEOUT_MS = 25_000;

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
  let live = await openLine(
    (transcript, unstable) => show(text.grow(transcript), unstable),
    () => broke(),
    signal,
  );
  const broke = () => {
    live = null;
    text.startAgain();
  };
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

/** Null when the service takes no streams, or not now. */
async function openLine(onText: OnText, onLost: () => void, signal: AbortSignal): Promise<LiveStt | null> {
  const line = await getApi()?.transcribeStream();
  if (!line || signal.aborted) return null;
  const live = new LiveStt({
    Socket: WebSocket,
    ...line,
    lang: currentLang(),
    onPartial: (transcript, stable) => onText(transcript, unstableLength(transcript, stable)),
    onError: onLost,
  });
  signal.addEventListener('abort', () => live.cancel());
  try {
    await live.open();
    return live;
  } catch {
    return null;
  }
}
