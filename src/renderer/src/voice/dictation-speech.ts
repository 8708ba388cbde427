import { LiveStt } from '@shared/voice/live-stt';
import { pcmToWav } from '@shared/voice/pcm';
import { unstableLength } from '@/lib/audio/transcript';
import { newVoiceGate, voiceGateStep } from '@/lib/audio/voice-gate';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { SpokenText } from './spoken-text';

const FINAL_TIMEOUT_MS = 25_000;

export interface SpeechEvents {
  /** All that was said since the person typed last; so many characters at its end may still change. */
  onText: (text: string, unstable: number) => void;
  /** What is said from now on is lost. */
  onFailed: () => void;
}

/** Where a dictation's sound becomes text. */
export interface Speech {
  push: (chunk: Uint8Array) => void;
  /** How loud it is now. */
  hear: (level: number) => void;
  /** Nothing more is said: settles with the last words. */
  finish: () => Promise<void>;
  /** Text that still comes follows what the person has typed. */
  rebase: () => void;
}

/** Streams what is said; null when the service takes no streams, or not now. The signal ends it at any time. */
export async function openLiveSpeech(events: SpeechEvents, signal: AbortSignal): Promise<Speech | null> {
  const line = await getApi()?.transcribeStream();
  if (!line || signal.aborted) return null;
  const text = new SpokenText();
  const show = (transcript: string, unstable: number) => {
    const words = text.grow(transcript);
    if (words && !signal.aborted) events.onText(words, Math.min(unstable, words.length));
  };
  const live = new LiveStt({
    Socket: WebSocket,
    ...line,
    lang: currentLang(),
    onPartial: (transcript, stable) => show(transcript, unstableLength(transcript, stable)),
    onError: events.onFailed,
  });
  signal.addEventListener('abort', () => live.cancel());
  try {
    await live.open();
  } catch {
    return null;
  }
  return {
    push: (chunk) => live.push(chunk),
    hear: () => {},
    finish: async () => show(await live.end(FINAL_TIMEOUT_MS), 0),
    rebase: () => text.rebase(),
  };
}

/** Cuts what is said at pauses and uploads piece by piece. */
export function uploadedSpeech(events: SpeechEvents, signal: AbortSignal): Speech {
  const text = new SpokenText();
  const uploads: Promise<void>[] = [];
  let chunks: Uint8Array[] = [];
  let gate = newVoiceGate(performance.now());

  const upload = async (place: number, recording: Blob) => {
    const piece = await getApi()!.transcribe(recording, currentLang(), signal);
    if (!piece.trim() || signal.aborted) return;
    events.onText(text.put(place, piece), 0);
  };
  const cut = () => {
    const [said, heard] = [chunks, gate.heard];
    chunks = [];
    gate = newVoiceGate(performance.now());
    if (!heard || said.length === 0) return;
    const sent = upload(uploads.length, new Blob([pcmToWav(said)], { type: 'audio/wav' }));
    // Nobody should talk on for nothing.
    sent.catch(events.onFailed);
    uploads.push(sent);
  };
  return {
    push: (chunk) => void chunks.push(chunk),
    hear: (level) => {
      if (voiceGateStep(gate, level, performance.now()) === 'cut') cut();
    },
    finish: async () => {
      cut();
      await Promise.all(uploads);
    },
    rebase: () => text.rebase(),
  };
}
