import { vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { pcmLevel } from '@/lib/audio/pcm-capture';
import { emitPageEvent } from '@/lib/page-events';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import type { VoiceLanguage } from '@/voice/voice-languages';
import { CallEngine } from '../call-engine';
import { startCallListening } from '../call-listening';
import { speechWords } from '../heard-words';

const RATE = 16;
const CHUNK = 2048;
const WORD_MS = 400;
const VOICED_MS = 300;
/** How long data travels through the network in one direction. */
const WAY_MS = 30;
/** The sample value of a noise that is as loud as speech. */
const NOISE = 2500;
/** The sample value of a quiet fan, at −37 dB. */
export const FAN = 460;
/** The sample value of the first word. Each further word has the next value, by which it can be recognised. */
const FIRST_WORD = 3000;

interface SaidWord {
  text: string;
  from: number;
  to: number;
}

interface Track {
  readyState: string;
  endedAt: number;
  stop: () => void;
}

/** "deaf": the service accepts connections, but recognises no words. "swallowing": nothing ever gets a response. */
type Network = 'up' | 'deaf' | 'refusing' | 'away' | 'swallowing';

/** Joins words as a service writes them: several digits become one number, and "9 uhr 30" becomes "930 uhr". */
export const written = (words: string[]): string =>
  words
    .join(' ')
    .replace(/(?<=\d) (?=\d)/g, '')
    .replace(/(\d+) uhr (\d+)/g, '$1$2 uhr');

/** Varies a repeated transcript as services do: the last word is doubled, or punctuation or upper case is added. */
function reworded(text: string, times: number, wavers: boolean): string {
  const last = text.split(' ').at(-1);
  return [times && !wavers ? text : `${text} ${last}`, `${text}.`, text.toUpperCase()][times % 3]!;
}

/** Recognises the words in a recording. */
class Ear {
  #heard: { sample: number; ms: number }[] = [];

  constructor(private readonly world: CallWorld) {}

  hear({ buffer, byteOffset, byteLength }: Uint8Array): void {
    const samples = new Int16Array(buffer, byteOffset, byteLength >> 1);
    const step = 4 * RATE;
    for (let at = 0; at < samples.length; at += step) {
      const sample = samples[at]!;
      const last = this.#heard.at(-1);
      if (last?.sample === sample) last.ms += 4;
      else this.#heard.push({ sample, ms: 4 });
    }
  }

  /** Returns the recognised words. Half a word isn't recognised, and a word that was sent twice appears twice. */
  get text(): string {
    const words = this.#heard.flatMap(({ sample, ms }) => {
      if (sample < FIRST_WORD) return [];
      const { text } = this.world.words[sample - FIRST_WORD]!;
      return Array.from({ length: Math.floor(ms / VOICED_MS + 0.2) }, () => text);
    });
    return written(words);
  }
}

/** Simulates the person, their microphones, the network and the service. Needs fake timers. */
export class CallWorld {
  readonly words: SaidWord[] = [];
  readonly noises: { from: number; to: number; sample?: number }[] = [];
  readonly sent: string[] = [];
  readonly sounds: string[] = [];
  readonly #ear = new Ear(this);
  network: Network = 'up';
  /** The length of a pause after which the service ends its transcript by itself, in ms. */
  endsAfter = Number.POSITIVE_INFINITY;
  /** Whether the service also ends a transcript without words. */
  endsEmpty = true;
  /** Whether the service sends the same transcript repeatedly, with small variations. */
  repeats = true;
  /** Whether the service keeps doubling the last word and correcting that. */
  wavers = false;
  /** How long the service needs to recognise a word, in ms. */
  wordsAfter = 300;
  /** How long the service takes to return the last words, in ms. */
  lastWordsAfter = 50;
  /** How many times faster than real time the service processes sound that was recorded earlier. */
  speed = 8;
  #lines = new Set<FakeLine>();
  /** The number of connected microphones. If the one in use is unplugged, the next one is used. */
  microphones = 2;
  /** How long it takes to open a microphone, in ms. */
  microphoneOpensAfter = 100;
  #tracks: (EventTarget & Track)[] = [];
  openMicrophones = () => this.#tracks.filter(({ readyState }) => readyState === 'live').length;
  engine!: CallEngine;
  /** Whether recognised words have disappeared from the window before they were sent. */
  shrank = false;

  constructor(language: VoiceLanguage = 'en') {
    const world = this;
    vi.stubGlobal(
      'WebSocket',
      class extends FakeLine {
        constructor() {
          super(world);
          world.#lines.add(this);
        }
      },
    );
    vi.stubGlobal('navigator', {
      mediaDevices: {
        getUserMedia: async () => {
          await new Promise((open) => setTimeout(open, world.microphoneOpensAfter));
          if (world.microphones === 0) throw new DOMException('', 'NotFoundError');
          const track = Object.assign(new EventTarget(), {
            readyState: 'live',
            endedAt: Number.POSITIVE_INFINITY,
            stop() {
              track.readyState = 'ended';
              track.endedAt = Date.now();
            },
          });
          world.#tracks.push(track);
          return { getTracks: () => [track] };
        },
      },
    });
    const online = async <Result>(answer: () => Result) => {
      if (world.network === 'swallowing') await new Promise(() => {});
      if (world.network === 'away') throw new Error('offline');
      await new Promise((arrived) => setTimeout(arrived, 2 * WAY_MS));
      return answer();
    };
    setApi({
      apiBase: 'http://service',
      token: 'token',
      transcribeStream: () => online(() => ({ url: 'ws://service', token: 'token' })).catch(() => null),
      speak: () => online(() => new ArrayBuffer(0)),
    } as unknown as ApiClient);
    setState({
      ...INITIAL_APP_STATE,
      loading: false,
      contextOrgId: 'here',
      agents: [
        {
          id: 'ada',
          name: 'Ada',
          slug: 'ada',
          is_active: true,
          status: { state: 'idle' },
          voice_effective: '',
        },
      ] as Agent[],
      channels: [
        {
          id: 'c',
          kind: 'dm',
          name: 'c',
          topic: null,
          unread_count: 0,
          members: [{ type: 'agent', id: 'ada' }],
        },
      ],
    });
    this.engine = new CallEngine({ kind: 'dm', channelId: 'c', agentId: 'ada' }, language, {
      listen: startCallListening,
      send: async (channel_id, text) => {
        this.sent.push(speechWords(text).join(' '));
        return { id: `mine-${this.sent.length}`, channel_id } as Message;
      },
      sound: (name) => void this.sounds.push(name),
      player: {
        async play(_bytes, _current, onEnd) {
          setTimeout(onEnd, 1500);
        },
        stop: () => {},
        close: () => {},
        hold: () => {},
        loudness: () => 0,
        level: () => 0,
      },
    });
    let seen = { words: 0, sent: 0 };
    this.engine.subscribe(() => {
      const { phase, heard } = this.engine.view();
      if (phase !== 'hearing' || !heard) return;
      const words = speechWords(heard).length;
      // The service may correct the last word.
      this.shrank ||= this.sent.length === seen.sent && words < seen.words - 1;
      seen = { words, sent: this.sent.length };
    });
  }

  /** Lets the person say a text. Returns the time when the last word ends. */
  say(text: string, from = Date.now()): number {
    for (const word of text.split(' ')) {
      this.words.push({ text: word, from, to: from + VOICED_MS });
      from += WORD_MS;
    }
    return from - WORD_MS + VOICED_MS;
  }

  /** Returns all words that the microphones have heard. */
  heard = (): string => this.#ear.text;

  answer(content: string): void {
    emitPageEvent('bolm-message', {
      id: `m-${content}`,
      channel_id: 'c',
      author: { type: 'agent', id: 'ada' },
      content,
      created_at: '',
      meta: { run_id: content },
    });
  }

  breakLines(): void {
    for (const line of this.#lines) line.broke();
  }

  silenceLines(): void {
    for (const line of this.#lines) line.silent = true;
  }

  async lose(network: Network, ms: number): Promise<void> {
    this.network = network;
    if (network === 'away' || network === 'refusing') this.breakLines();
    else this.silenceLines();
    await new Promise((back) => setTimeout(back, ms));
    this.network = 'up';
  }

  pull(): void {
    this.microphones -= 1;
    for (const track of this.#tracks) {
      if (track.readyState === 'ended') continue;
      track.stop();
      track.dispatchEvent(new Event('ended'));
    }
  }

  /** Replaces `startPcmCapture`, and records the words and noises of this world. */
  readonly capture = async (stream: { getTracks: () => Track[] }, onChunk: (chunk: Uint8Array) => void) => {
    const [track] = stream.getTracks();
    let from = Date.now();
    let level = 0;
    const deliver = () => {
      const to = Date.now();
      if (to === from) return;
      const samples = new Int16Array((to - from) * RATE);
      const put = (sample: number, at: { from: number; to: number }) => {
        if (at.to <= from || at.from >= to) return;
        samples.fill(sample, Math.max(0, at.from - from) * RATE, (at.to - from) * RATE);
      };
      for (const noise of this.noises) put(noise.sample ?? NOISE, noise);
      for (const [i, { from, to }] of this.words.entries())
        put(FIRST_WORD + i, { from, to: Math.min(to, track!.endedAt) });
      level = pcmLevel(Float32Array.from(samples, (sample) => sample / 32_768));
      from = to;
      const chunk = new Uint8Array(samples.buffer);
      this.#ear.hear(chunk);
      onChunk(chunk);
    };
    const timer = setInterval(deliver, CHUNK / RATE);
    return {
      level: () => level,
      stop: async () => {
        clearInterval(timer);
        deliver();
      },
    };
  };
}

/** A fake `WebSocket` that is connected to the service's live speech recognition. */
class FakeLine {
  readyState = 0;
  binaryType = '';
  silent = false;
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: (() => void) | null = null;
  onerror: (() => void) | null = null;
  #ear: Ear;
  #busyUntil = 0;
  #lastArrival = 0;
  #told = '';
  /** How often the latest transcript has been repeated. */
  #times = 0;
  /** How long no word has been heard, in ms. */
  #quiet = 0;
  #over = false;
  /** Whether the service has ended the transcript. The client learns this a little later. */
  #hasEnded = false;

  constructor(private readonly world: CallWorld) {
    this.#ear = new Ear(world);
    const { network } = world;
    if (network === 'swallowing') this.silent = true;
    setTimeout(() => {
      if (network === 'away' || network === 'refusing') this.broke();
      else if (!this.silent) this.onopen?.();
    }, 2 * WAY_MS);
  }

  broke(): void {
    if (this.#over) return;
    this.#over = true;
    this.onclose?.();
  }

  close(): void {
    this.#over = true;
  }

  #tell(message: object, ms = 0): void {
    // Messages on a connection arrive in the order in which they were sent.
    this.#lastArrival = Math.max(this.#lastArrival, Date.now() + ms + WAY_MS);
    setTimeout(() => {
      if (!this.silent && !this.#over) this.onmessage?.({ data: JSON.stringify(message) });
    }, this.#lastArrival - Date.now());
  }

  final(): void {
    this.#tell({ type: 'final', text: this.#ear.text });
  }

  send(data: string | Uint8Array): void {
    if (this.#over) return;
    setTimeout(() => this.#hear(data), WAY_MS);
  }

  #hear(data: string | Uint8Array): void {
    if (this.silent || this.#over || this.#hasEnded) return;
    const now = Date.now();
    if (typeof data !== 'string') {
      if (this.world.network === 'deaf') return;
      this.#busyUntil = Math.max(now, this.#busyUntil) + data.byteLength / 2 / RATE / this.world.speed;
      this.#ear.hear(data);
      const hasWords = new Int16Array(data.buffer, data.byteOffset).some((sample) => sample >= FIRST_WORD);
      this.#quiet = hasWords ? 0 : this.#quiet + data.byteLength / 2 / RATE;
      if (this.#quiet > this.world.endsAfter && (this.#ear.text || this.world.endsEmpty)) {
        this.#hasEnded = true;
        return void this.#tell({ type: 'final', text: this.#ear.text }, 2 * this.world.wordsAfter);
      }
      const { text } = this.#ear;
      this.#times = text === this.#told ? this.#times + 1 : 0;
      if (this.#times > 0 && !this.world.repeats) return;
      this.#told = text;
      const transcript = this.world.repeats ? reworded(text, this.#times, this.world.wavers) : text;
      const partial = { type: 'partial', text: transcript, stable: '' };
      this.#tell(partial, this.#busyUntil - now + this.world.wordsAfter);
      return;
    }
    const { type } = JSON.parse(data);
    if (type === 'start') this.#tell({ type: 'ready' });
    if (this.world.network === 'deaf') return;
    if (type === 'end')
      setTimeout(() => this.final(), Math.max(0, this.#busyUntil - now) + this.world.lastWordsAfter);
  }
}
