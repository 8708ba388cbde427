import type { TalkAgent } from '@shared/bolm-bridge';
import type { SpokenSound } from '@shared/ipc/kinds/talk-audio';
import { net } from 'electron';
import { API_URL } from '../../session/addresses';
import { getAuthToken } from '../../session/session';
import { lang, t } from '../../texts/t';
import { talk } from './state';

const API_TIMEOUT_MS = 20_000;
const UPLOAD_TIMEOUT_MS = 60_000;
const SPEECH_TIMEOUT_MS = 30_000;
const PAUSES_MS = [500, 1500];

/** There was no response. The service may have carried out the request all the same. */
export class NetworkError extends Error {}

export class HttpError extends Error {
  constructor(
    message: string,
    readonly status: number,
    readonly code: string | null,
  ) {
    super(message);
  }
}

interface Answer {
  status: number;
  ok: boolean;
  type: string | null;
  bytes: Uint8Array<ArrayBuffer>;
}

interface Sent {
  method?: 'GET' | 'POST';
  body?: RequestInit['body'];
  headers?: Record<string, string>;
  timeoutMs: number;
}

let person = new AbortController();
/** Cancels all requests of the person who has signed out. */
export function forgetPerson(): void {
  person.abort();
  person = new AbortController();
}

/** Sends requests for the person, in the organisation that was open when they began to speak. */
export class TalkService {
  readonly #start = { orgId: talk.orgId, agents: talk.agents };
  readonly #person = person.signal;

  /** The organisation. If the main page hadn't sent it when the person began to speak, this is the current one. */
  get orgId(): string | null | undefined {
    return this.#start.orgId === undefined ? talk.orgId : this.#start.orgId;
  }

  /** The agents of that organisation, even if the person has opened another one since. */
  get agents(): readonly TalkAgent[] {
    return this.orgId === talk.orgId ? talk.agents : this.#start.agents;
  }

  /** Whether the person has signed out since they began to speak. */
  get isOver(): boolean {
    return this.#person.aborted;
  }

  async ask(method: 'GET' | 'POST', path: string, body?: object): Promise<unknown> {
    const answer = await this.#fetch(path, {
      method,
      body: body && JSON.stringify(body),
      headers: { 'X-Zavi-Features': 'setup-guide, tiles' },
      timeoutMs: API_TIMEOUT_MS,
    });
    const value = parsed(answer.bytes);
    if (answer.ok) return value;
    const { detail } = (value ?? {}) as { detail?: unknown };
    const { message, code } = (detail ?? {}) as { message?: unknown; code?: unknown };
    const words = [detail, message].find((each) => typeof each === 'string' && each) as string | undefined;
    throw new HttpError(
      words ?? `HTTP ${answer.status}`,
      answer.status,
      typeof code === 'string' ? code : null,
    );
  }

  /** Sends a request and retries it after a failure. Only for requests that do no harm if they run twice. */
  async askAgain(method: 'GET' | 'POST', path: string): Promise<unknown> {
    for (const wait of PAUSES_MS) {
      try {
        return await this.ask(method, path);
      } catch (error) {
        const passes = error instanceof NetworkError || (error instanceof HttpError && error.status >= 500);
        if (!passes || this.#person.aborted) throw error;
        await new Promise((over) => setTimeout(over, wait));
      }
    }
    return this.ask(method, path);
  }

  /** Returns the words in a recording. */
  async transcribe(wav: Uint8Array<ArrayBuffer>): Promise<string> {
    const answer = await this.#fetch(`/bolm/transcribe?lang=${lang()}`, {
      method: 'POST',
      body: wav,
      headers: { 'Content-Type': 'audio/wav' },
      timeoutMs: UPLOAD_TIMEOUT_MS,
    });
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    const { text } = (parsed(answer.bytes) ?? {}) as { text?: unknown };
    return typeof text === 'string' ? text : '';
  }

  async speak(text: string, voice: string | null, emotion: string | null): Promise<SpokenSound> {
    const wish = {
      text,
      lang: lang(),
      engine: 'pocket',
      ...(voice && { voice }),
      ...(emotion && { emotion }),
    };
    const answer = await this.#fetch('/llm/tts', {
      method: 'POST',
      body: JSON.stringify(wish),
      timeoutMs: SPEECH_TIMEOUT_MS,
    });
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    return { data: answer.bytes, type: answer.type || 'audio/wav' };
  }

  async #fetch(path: string, { timeoutMs, headers, ...sent }: Sent): Promise<Answer> {
    const token = getAuthToken();
    if (!token) throw new Error(t('talk.signedOut'));
    try {
      const response = await net.fetch(API_URL + path, {
        ...sent,
        headers: {
          Authorization: `Bearer ${token}`,
          'Content-Type': 'application/json',
          ...(this.orgId !== undefined && { 'X-Bolm-Org': this.orgId ?? 'personal' }),
          ...headers,
        },
        redirect: 'error',
        credentials: 'omit',
        signal: AbortSignal.any([this.#person, AbortSignal.timeout(timeoutMs)]),
      });
      return {
        status: response.status,
        ok: response.ok,
        type: response.headers.get('content-type'),
        bytes: new Uint8Array(await response.arrayBuffer()),
      };
    } catch (error) {
      const late = ['TimeoutError', 'AbortError'].includes((error as Error | null)?.name ?? '');
      throw new NetworkError(t(late ? 'talk.failedTimeout' : 'talk.failedOffline'));
    }
  }
}

function parsed(bytes: Uint8Array): unknown {
  try {
    return JSON.parse(new TextDecoder().decode(bytes));
  } catch {
    return null;
  }
}
