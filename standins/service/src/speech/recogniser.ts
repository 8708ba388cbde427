import type { WebSocket } from 'ws';
import { z } from 'zod';
import { VOICED_S } from './babble';
import { RATE } from './wav';

/** 20 ms. */
const FRAME = 320;
const FRAME_BYTES = FRAME * 2;
const LOUD = 600;

const frame = z.object({ type: z.string(), token: z.string().optional(), lang: z.string().optional() });

/** What somebody said, for tests to look at. */
interface Utterance {
  way: 'stream' | 'upload';
  lang: string;
  bytes: number;
  text: string;
  /** "end", "cancel", or "closed" without a word; null while it goes on. */
  over: string | null;
}

/** Hears how long somebody speaks and takes them for saying the next sentence of its script. */
export class Recogniser {
  offers = { available: true, stream: true, utterances: true, keepalive: true };
  script = [
    'Kannst du mir bis morgen früh eine kurze Übersicht der offenen Bestellungen schicken?',
    'Danke, das passt gut so.',
    'Und sag bitte dem Lager, dass die Lieferung erst am Donnerstag kommt.',
  ];
  /** Streams wait so long for their "ready", in ms. */
  readyAfter = 0;
  /** Words are told so long after they were said, in ms; only whoever ends the stream gets all of them at once. */
  behind = 0;
  /** How a sentence reads once all of it was heard. */
  finalWords = (text: string): string => text;
  /** After so many words it takes the sentence for finished, and ends the stream by itself. */
  longest = Number.POSITIVE_INFINITY;
  /** Streams are refused with this code in place of their "ready". */
  refuse: string | null = null;
  readonly utterances: Utterance[] = [];
  /** What was asked to be read aloud. */
  readonly spoken: { text: string; voice?: string }[] = [];
  private readonly streams = new Set<WebSocket>();

  constructor(private readonly mayListen: (token: string) => boolean) {}

  /** An uploaded WAV file; null when it is none that speech recognition takes. */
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
    /** Chunks don't end with a frame. */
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

  /** The line breaks while people speak. */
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
