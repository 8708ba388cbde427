import { type LiveSttMessage, parseServerMessage, type VoiceLineOptions } from './live-messages';
import { LIVE_RATE } from './pcm';

const OPEN_TIMEOUT_MS = 4000;
const END_TIMEOUT_MS = 20_000;
/** Room for ten seconds of speech. Without a limit, the queue could fill the memory if the service doesn't respond. */
const MAX_QUEUE_BYTES = 10 * LIVE_RATE * 2;

interface LiveSttOptions extends VoiceLineOptions {
  onPartial?: (text: string, stable: string) => void;
  /** The service has ended the utterance by itself. */
  onFinal?: (text: string) => void;
  /** The stream broke after `open` had resolved and before `end` was called. */
  onError?: (code: string) => void;
}

interface Waiting {
  resolve: (text: string) => void;
  reject: (error: Error) => void;
}

/**
 * Streams one utterance to the service's live speech recognition. An error's message is a short code: "timeout",
 * "socket", "send", "closed", "cancelled" or the service's own code.
 */
export class LiveStt {
  #socket: WebSocket | null = null;
  #ready = false;
  #ended = false;
  #closed = false;
  /** Sound recorded before the service was ready. */
  #queue: Uint8Array[] = [];
  #queued = 0;
  #opening: { settle: (error: Error | null) => void } | null = null;
  #final: Waiting | null = null;
  #text = '';

  constructor(private readonly options: LiveSttOptions) {}

  /** The text recognised so far. */
  get text(): string {
    return this.#text;
  }

  /** Resolves once the service is ready to listen. `push` may be called before that. */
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

  /** Ends the utterance and resolves to its whole text. */
  end(timeoutMs = END_TIMEOUT_MS): Promise<string> {
    if (this.#closed) return Promise.reject(new Error('closed'));
    this.#ended = true;
    const timer = setTimeout(() => this.fail(new Error('timeout')), timeoutMs);
    const final = new Promise<string>((resolve, reject) => {
      this.#final = { resolve, reject };
      // If the service isn't ready yet, `#begin` sends this message after the queued sound. The service drops any sound
      // that arrives after the end.
      if (this.#ready) this.#send(JSON.stringify({ type: 'end' }));
    });
    return final.finally(() => clearTimeout(timer));
  }

  /** Abandons the utterance without waiting for its text. */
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
    // Some WebSocket classes throw if the error event has no listener. The close event that follows is enough.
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
