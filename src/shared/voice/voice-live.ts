import { serviceVoiceUrl, type VoiceLineOptions } from './live-messages';

/** Sample rates of the microphone's sound and of the voice that comes back. Both are 16-bit PCM with one channel. */
export const VOICE_LIVE_IN_RATE = 16_000;
export const VOICE_LIVE_OUT_RATE = 24_000;

/** Pings keep the connection open during long silences. */
const PING_MS = 20_000;

export const voiceLiveUrl = (apiBase: string): string => serviceVoiceUrl(apiBase, '/bolm/voice/live');

type Message = Record<string, unknown>;

interface VoiceLiveOptions extends VoiceLineOptions {
  /** The conversation, in the service's own format. */
  place: unknown;
  org?: string;
  agentId?: string;
  callbackTaskId?: string;
  onReady?: (message: Message) => void;
  onAudio?: (sound: ArrayBuffer) => void;
  onSpeechStarted?: () => void;
  onState?: (state: unknown) => void;
  onTranscript?: (role: unknown, text: unknown, partial: boolean) => void;
  onWorking?: (message: Message) => void;
  onTaskDone?: (message: Message) => void;
  onHangup?: () => void;
  /** Called once, unless `stop` ended it. The reason is "connect", "closed", "limit:…" or the service's own code. */
  onEnd?: (reason: string) => void;
}

/** A spoken conversation between the person and a speech model of the service. */
export class VoiceLiveClient {
  #socket: WebSocket | null = null;
  #ping: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly options: VoiceLiveOptions) {}

  start(): void {
    const { Socket, url, token, lang, place, org, agentId, callbackTaskId } = this.options;
    const socket = new Socket(url);
    this.#socket = socket;
    socket.binaryType = 'arraybuffer';
    socket.onopen = () => {
      this.#say({
        type: 'start',
        token,
        lang,
        place,
        ...(org && { org }),
        ...(agentId && { agent_id: agentId }),
        ...(callbackTaskId && { callback_task_id: callbackTaskId }),
      });
      this.#ping = setInterval(() => this.#say({ type: 'ping' }), PING_MS);
    };
    socket.onmessage = ({ data }) => {
      if (typeof data === 'string') this.#hear(data);
      else this.options.onAudio?.(data);
    };
    socket.onerror = () => this.#end('connect');
    socket.onclose = () => this.#end('closed');
  }

  /** Must be called for silence too, because the service detects when the person has finished. */
  sendAudio(sound: Uint8Array): void {
    this.#send(sound);
  }

  interrupt(): void {
    this.#say({ type: 'interrupt' });
  }

  stop(): void {
    this.#say({ type: 'end' });
    this.#close();
  }

  #hear(frame: string): void {
    let message: Message;
    try {
      message = JSON.parse(frame) ?? {};
    } catch {
      return;
    }
    const { options } = this;
    const acts: Record<string, () => void> = {
      ready: () => options.onReady?.(message),
      speech_started: () => options.onSpeechStarted?.(),
      state: () => options.onState?.(message.state),
      transcript: () => options.onTranscript?.(message.role, message.text, message.partial === true),
      working: () => options.onWorking?.(message),
      task_done: () => options.onTaskDone?.(message),
      hangup: () => options.onHangup?.(),
      limit: () => this.#end(`limit:${message.reason}`),
      error: () => message.fatal !== false && this.#end(String(message.code || 'failed')),
    };
    const type = String(message.type);
    if (Object.hasOwn(acts, type)) acts[type]?.();
  }

  #say(message: Message): void {
    this.#send(JSON.stringify(message));
  }

  #send(data: string | Uint8Array): void {
    // 1 means open. Nothing is sent while the socket is connecting or closed.
    if (this.#socket?.readyState === 1) this.#socket.send(data as string);
  }

  #end(reason: string): void {
    if (this.#close()) this.options.onEnd?.(reason);
  }

  /** Returns false if the connection was already closed. */
  #close(): boolean {
    const socket = this.#socket;
    if (!socket) return false;
    this.#socket = null;
    clearInterval(this.#ping);
    socket.onopen = socket.onmessage = socket.onclose = null;
    // Some WebSocket classes throw if the error event has no listener.
    socket.onerror = () => {};
    socket.close(1000);
    return true;
  }
}
