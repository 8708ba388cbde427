import type { WebSocket } from 'ws';
import { z } from 'zod';
import { VOICED_S } from './babble';
import { RATE } from './wav';

/** The number of samples in 20 ms. */
const FRAME = 320;
const FRAME_BYTES = FRAME * 2;
const LOUD = 600;

const frame = z.object({ type: z.string(), token: z.string().optional(), lang: z.string().optional() });

/** A recording and the text that was recognised in it. Tests read these. */
interface Utterance {
  way: 'stream' | 'upload';
  lang: string;
  bytes: number;
  text: string;
  /** How the recording ended: "end" or "cancel", or "closed" if the connection was lost. Null while it continues. */
  over: string | null;
}

/** Simulates speech recognition: the longer a person speaks, the more words of a `script` sentence it returns. */
export class Recogniser {
  offers = { available: true, stream: true, utterances: true, keepalive: true };
  script = [
    'Kannst du mir bis morgen früh eine kurze Übersicht der offenen Bestellungen schicken?',
    'Danke, das passt gut so.',
    'Und sag bitte dem Lager, dass die Lieferung erst am Donnerstag kommt.',
  ];
  /** The delay before a new stream is "ready", in ms. */
  readyAfter = 0;
  /** The delay of partial results, in ms. The final result isn't delayed. */
  behind = 0;
  /** Changes the text of the final result, because a complete sentence may be understood differently. */
  finalWords = (text: string): string => text;
  /** The number of words after which the service itself ends a stream. */
  longest = Number.POSITIVE_INFINITY;
  /** The error code with which new streams are refused. Null accepts them. */
  refuse: string | null = null;
  readonly utterances: Utterance[] = [];
  /** The texts that clients have requested as speech. */
  readonly spoken: { text: string; voice?: string }[] = [];
  private readonly streams = new Set<WebSocket>();

  constructor(private readonly mayListen: (token: string) => boolean) {}

  /** Returns the text of an uploaded WAV file, or null if its format isn't supported. */
  hearFile(file: Buffer, lang: string): string | null {
    const isWav =
      file.length >= 44 &&
      file.toString('latin1', 0, 4) === 'RIFF' &&
      file.toString('latin1', 8, 16) === 'WAVEfmt ' &&
      file.readUInt16LE(22) === 1 &&
      file.readUInt32LE(24) === RATE &&
      file.readUInt16LE(34) === 16 &&
      file.readUInt32LE(40) === file.length - 44;
    if (!isWav) return null;
    const sound = file.subarray(44);
    const text = this.words(this.sentence(), voicedSeconds(sound));
    this.utterances.push({ way: 'upload', lang, bytes: sound.length, text, over: 'end' });
    return text;
  }

  accept(socket: WebSocket): void {
    const heard: Utterance = { way: 'stream', lang: '', bytes: 0, text: '', over: null };
    const sentence = this.sentence();
    let seconds = 0;
    /** The incomplete frame at the end of the previous chunk. */
    let rest = Buffer.alloc(0);
    const say = (message: object) => {
      if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(message));
    };
    this.streams.add(socket);
    socket.on('error', () => {});
    socket.on('close', () => {
      this.streams.delete(socket);
      heard.over ??= 'closed';
    });
    socket.on('message', (data: Buffer, isBinary) => {
      if (isBinary) {
        if (heard.over) return;
        heard.bytes += data.length;
        const sound = Buffer.concat([rest, data]);
        rest = sound.subarray(sound.length - (sound.length % FRAME_BYTES));
        seconds += voicedSeconds(sound);
        const text = this.words(sentence, seconds);
        heard.text = text;
        if (text.split(' ').length >= this.longest) {
          heard.over = 'end';
          return say({ type: 'final', text });
        }
        const partial = { type: 'partial', text, stable: text.split(' ').slice(0, -2).join(' ') };
        setTimeout(() => say(partial), this.behind);
        return;
      }
      const { type, token = '', lang = '' } = frame.parse(JSON.parse(String(data)));
      if (type === 'start') {
        const code = this.mayListen(token) ? this.refuse : 'unauthorized';
        if (code) return say({ type: 'error', code });
        heard.lang = lang;
        this.utterances.push(heard);
        setTimeout(() => say({ type: 'ready' }), this.readyAfter);
      } else if (type === 'end' || type === 'cancel') {
        heard.over = type;
        if (type === 'end') say({ type: 'final', text: this.finalWords(heard.text) });
      }
    });
  }

  /** Drops all connections without closing them properly, as when the network fails. */
  cut(): void {
    for (const socket of this.streams) socket.terminate();
  }

  private sentence = () => this.script[this.utterances.length % this.script.length] ?? '';

  private words = (sentence: string, seconds: number) =>
    sentence
      .split(' ')
      .slice(0, Math.round(seconds / VOICED_S))
      .join(' ');
}

function voicedSeconds(sound: Buffer): number {
  let frames = 0;
  for (let at = 0; at + FRAME_BYTES <= sound.length; at += FRAME_BYTES) {
    let sum = 0;
    for (let i = 0; i < FRAME; i += 1) sum += sound.readInt16LE(at + i * 2) ** 2;
    if (Math.sqrt(sum / FRAME) > LOUD) frames += 1;
  }
  return (frames * FRAME) / RATE;
}
