import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import { nothing } from '../clean';
import { message } from '../entries';

/** Messages for recording push-to-talk and playing its answers, in the page of the island or of the cat. */

/** Reports the end of a recording. Its sound has already been sent in chunks, as `cat:pcm`. */
export interface RecordedAudio {
  data: Uint8Array;
  type: string;
}

/** The sound of an answer that is read aloud. */
export interface SpokenSound {
  data: Uint8Array;
  /** The media type of the sound. */
  type: string;
}

const MOST_CHUNK_BYTES = 256 * 1024;
const bytes = z.instanceof(Uint8Array);

export const talkAudioMessages = {
  'cat:level': message<number>(z.number().catch(0)),
  'cat:audio': message<RecordedAudio | null>(
    z
      .object({ data: bytes, type: z.string().catch('audio/webm') })
      .nullable()
      .catch(null),
  ),
  'cat:pcm': message<Uint8Array>(bytes.refine(({ byteLength }) => byteLength <= MOST_CHUNK_BYTES)),
  'cat:played': message<void>(nothing),
};

export interface TalkAudioEvents {
  'cat:record': [wanted: { on: boolean }];
  'cat:play': [sound: SpokenSound | null];
}

export interface TalkAudioBridge {
  onRecord(callback: (wanted: TalkAudioEvents['cat:record'][0]) => void): Unsubscribe;
  onPlay(callback: (sound: TalkAudioEvents['cat:play'][0]) => void): Unsubscribe;
  level(value: number): void;
  /** Null when nothing was recorded. */
  audio(data: RecordedAudio | null): void;
  /** Sends a chunk of the recording as PCM: 16 kHz, 16 bit, one channel. */
  pcm(chunk: Uint8Array): void;
  played(): void;
}
