import { type LiveSttMessage, parseServerMessage, type VoiceLineOptions } from './live-messages';
import { LIVE_RATE } from './pcm';

const OPEN_TIMEOUT_MS = 4000;
const END_TIMEOUT_MS = 20_000;
/** Ten seconds of speech: a service that doesn't answer must not fill the memory. */
const MAX_QUEUE_BYTES = 10 * LIVE_RATE * 2;

interface LiveSttOptions extends VoiceLineOptions {
  onPartial?: (text: string, stable: string) => void;
  /** The service has ended the utterance by itself. */
  onFinal?: (text: string) => void;
  /** The stream broke while nobody waited for its last words. */
  onError?: (code: string) => void;
}

interface Waiting {
  resolve: (text: string) => void;
  reject: (error: Error) => void;
}

/**
 * One utterance on its way through the service's live speech recognition. Failures carry a short word as their
 * message: "timeout", "socket", "send", "closed", "cancelled" or the service's own code.
 */
export class LiveStt {
  #socket: WebSocket | null = null;
  #ready = false;
  #ended = false;
  #closed = false;
  /** What was said before the service was ready. */
  #queue: Uint8Array[] = [];
  #queued = 0;
  #opening: { settle: (error: Error | null) => void } | null = null;
  #final: Waiting | null = null;
  #text = '';

  constructor(private readonly options: LiveSttOptions) {}

  /** The latest words. */
  get text(): string {
    return this.#text;
  }

  /** Settles once the service is ready to listen; `push` may be called before. */
  open(): Promise<void> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => this.#opening?.settle(new Error('timeout')), OPEN_TIMEOUT_MS);
      this.#opening = {
        settle: (error) => {
          this.#opening = null;
          clearTimeout(timer);
          if (!error) return resolve();
          this.fail(error);
          reject(error);
        },
      };
      this.#connect();
    });
  }

  push(chunk: Uint8Array): void {
    if (this.#closed || this.#ended) return;
    if (this.#ready) this.#send(chunk);
    else if (this.#queued + chunk.byteLength <= MAX_QUEUE_BYTES) {
      this.#queue.push(chunk);
      this.#queued += chunk.byteLength;
    }
  }

  /** Nothing more is said: gives the whole text. */
  end(timeoutMs = END_TIMEOUT_MS): Promise<string> {
    if (this.#closed) return Promise.reject(new Error('closed'));
    this.#ended = true;
    const timer = setTimeout(() => this.fail(new Error('timeout')), timeoutMs);
    const final = new Promise<string>((resolve, reject) => {
      this.#final = { resolve, reject };
      // Otherwise it follows what is still held: the service would drop sound that comes after the end.
      if (this.#ready) this.#send(JSON.stringify({ type: 'end' }));
    });
    return final.finally(() => clearTimeout(timer));
  }

  /** Nobody wants to know any more what was said. */
  cancel(): void {
    if (this.#ready && !this.#closed) {
      try {
        this.#socket?.send(JSON.stringify({ type: 'cancel' }));
      } catch {}
    }
    this.#ended = true;
    this.fail(new Error('cancelled'));
  }

  fail(error: Error): void {
    const waiting = this.#final;
    const unheard = this.#ready && !this.#closed && !this.#ended;
    this.#final = null;
    this.dispose();
    if (waiting) waiting.reject(error);
    else if (unheard) this.options.onError?.(error.message);
  }

  dispose(): void {
    this.#closed = true;
    this.#queue = [];
    const socket = this.#socket;
    this.#socket = null;
    if (!socket) return;
    socket.onopen = socket.onmessage = socket.onclose = null;
    try {
      socket.close();
    } catch {}
  }

  #connect(): void {
    const { Socket, url, token, lang } = this.options;
    let socket: WebSocket;
    try {
      socket = new Socket(url);
    } catch {
      this.#broke('socket');
      return;
    }
    this.#socket = socket;
    socket.binaryType = 'arraybuffer';
    socket.onopen = () => this.#send(JSON.stringify({ type: 'start', token, lang }));
    socket.onmessage = ({ data }) => {
      const message = parseServerMessage(data);
      if (message) this.#hear(message);
    };
    // Some clients throw for an error that nobody hears; the close that follows says all there is to know.
    socket.onerror = () => {};
    socket.onclose = () => this.#broke('closed');
  }

  #hear(message: LiveSttMessage): void {
    switch (message.type) {
      case 'ready':
        this.#begin();
        break;
      case 'partial':
        this.#text = message.text;
        this.options.onPartial?.(message.text, message.stable);
        break;
      case 'final': {
        const waiting = this.#final;
        this.#final = null;
        this.#text = message.text;
        this.dispose();
        if (waiting) waiting.resolve(message.text);
        else this.options.onFinal?.(message.text);
        break;
      }
      case 'error':
        this.#broke(message.code);
    }
  }

  #begin(): void {
    this.#ready = true;
    for (const chunk of this.#queue) this.#send(chunk);
    this.#queue = [];
    if (this.#final) this.#send(JSON.stringify({ type: 'end' }));
    this.#opening?.settle(null);
  }

  #send(data: string | Uint8Array): void {
    try {
      this.#socket?.send(data as string);
    } catch {
      this.#broke('send');
    }
  }

  #broke(code: string): void {
    const error = new Error(code);
    if (this.#opening) this.#opening.settle(error);
    else this.fail(error);
  }
}
