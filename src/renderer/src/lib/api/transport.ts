import { isRecord } from 'bolm-ui/fields';
import { hashText } from 'bolm-ui/hash-text';
import { Listeners } from 'bolm-ui/listeners';
import { withdrawError } from 'bolm-ui/toast';
import { list, type Reader } from '@/lib/readers/reader';
import { emitPageEvent } from '../page-events';
import { ABORTED, ApiError, NO_RESPONSE, TIMED_OUT_TEXT, toApiError, UNREADABLE } from './api-error';
import { requestHeaders, takeEarlyResponse } from './early-responses';
import { type ConnectHandlers, connectLive, type LiveEvent, SOCKET_OPEN } from './live-socket';
import { fireOrgForbidden } from './org-forbidden';
import { RequestRepeater } from './request-repeater';
import { isTimeout, LONG_TIMEOUT, type TimeoutControl, type TimeoutOptions, withTimeout } from './timeout';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** The browser's functions for network access. Tests replace them. */
interface Network {
  fetch: typeof fetch;
  createUpload: () => XMLHttpRequest;
  createSocket: (url: string) => WebSocket;
}

const browserNetwork: Network = {
  // Looked up on every call: the version policy replaces the page's fetch function.
  fetch: (...request) => globalThis.fetch(...request),
  createUpload: () => new XMLHttpRequest(),
  createSocket: (url) => new WebSocket(url),
};

const OFFLINE_TEXT = 'Netzwerkfehler';
const ABORTED_TEXT = 'abgebrochen';

/** The options of a request. */
export interface RequestOptions extends TimeoutOptions {
  /** The context of the request, if it isn't the current one. Null for the personal context. */
  org?: string | null;
}

export interface ReadList<T> extends Array<T> {
  /** The number of invalid entries that were left out. Code that loads page by page has to count them. */
  dropped?: number;
}

/** Sends the requests of one signed-in account, and turns every failure into an `ApiError`. */
export class Transport {
  /** Null for the personal context. While undefined, requests have no context header. */
  bolmOrg: string | null | undefined;
  /** The open live socket. */
  live: WebSocket | null = null;
  /** Notified when the live connection is back after a disconnect. */
  readonly reconnected = new Listeners('line');
  private readonly questions = new RequestRepeater(this.reconnected);
  readonly network: Network;
  /** The service has ended the session. Requests then fail without being sent. */
  ended = false;

  constructor(
    readonly apiBase: string,
    readonly wsBase: string,
    readonly token: string,
    network: Partial<Network> = {},
  ) {
    this.network = { ...browserNetwork, ...network };
  }

  /** Sets the context for all later requests and the next live connection. */
  setContext(org: string | null | undefined): void {
    this.bolmOrg = org;
  }

  contextHeaderValue(org = this.bolmOrg): string | undefined {
    return org === null ? 'personal' : org;
  }

  ctxHeaders(org = this.bolmOrg): Record<string, string> {
    const value = this.contextHeaderValue(org);
    return value === undefined ? {} : { 'X-Bolm-Org': value };
  }

  async req<T = unknown>(
    method: Method,
    path: string,
    body?: unknown,
    { org = this.bolmOrg, ...limit }: RequestOptions = {},
  ): Promise<T> {
    const init = {
      method,
      headers: {
        ...requestHeaders(this.token, this.contextHeaderValue(org)),
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
      },
      body: body === undefined ? undefined : JSON.stringify(body),
      // A deletion must reach the service even if the page closes.
      keepalive: method === 'DELETE',
    };
    const sending = withTimeout(limit, async (hearing) => {
      const answered = async (signal: AbortSignal): Promise<T> => {
        const response = await this.fetched(path, { ...init, signal });
        hearing.answering();
        if (!response.ok) {
          const error = await errorOf(response, path);
          announce(error, org === this.bolmOrg);
          throw error;
        }
        if (response.status === 204) return undefined as T;
        const text = await response.text().catch((failure) => {
          throw notAnswered(failure, path, signal);
        });
        if (text === '') return undefined as T;
        try {
          return JSON.parse(text);
        } catch {
          throw unreadable(path);
        }
      };
      return method === 'GET'
        ? this.questions.ask(`${org} ${path}`, answered, hearing)
        : answered(hearing.signal);
    });
    // The error about an action stays even if data that the action needed has loaded since.
    if (method === 'GET') return sending;
    // A hash, because the body may contain a password.
    const request = String(hashText([org, method, path, init.body].join(' ')));
    const answer = await sending.catch((failure) => {
      throw Object.assign(toApiError(failure), { request });
    });
    withdrawError(request);
    return answer;
  }

  /** Sends a request and checks the response with the reader. Fails if the response can't be used. */
  async read<T>(reader: Reader<T>, ...request: Parameters<Transport['req']>): Promise<T> {
    const record = reader(await this.req(...request));
    if (record === undefined) throw unreadable(request[1]);
    return record;
  }

  /** Like `read`, but for a list of records. Returns the valid ones, and fails if the response isn't a list. */
  async readList<T>(reader: Reader<T>, ...request: Parameters<Transport['req']>): Promise<ReadList<T>> {
    const answer = await this.req(...request);
    if (!Array.isArray(answer)) throw unreadable(request[1]);
    const usable: ReadList<T> = list(reader)(answer);
    if (usable.length < answer.length) usable.dropped = answer.length - usable.length;
    return usable;
  }

  /** Returns the absolute address of a path on the service. Absolute addresses stay the same. */
  assetUrl(path: string): string {
    return /^https?:\/\//i.test(path) ? path : this.apiBase + path;
  }

  /** Uploads a file, without a time limit as long as the progress advances. `onProgress` gets a value from 0 to 1. */
  uploadAttachment(channelId: string, file: Blob, name: string, onProgress?: (sent: number) => void) {
    const path = `/bolm/attachments?${new URLSearchParams({ channel_id: channelId, name })}`;
    const upload = this.network.createUpload();
    const withdraw = () => upload.abort();
    const sending = ({ signal, heard }: TimeoutControl) =>
      new Promise<unknown>((resolve, reject) => {
        upload.open('POST', this.apiBase + path);
        const headers = {
          Authorization: `Bearer ${this.token}`,
          ...this.ctxHeaders(),
          'Content-Type': file.type || 'application/octet-stream',
        };
        for (const [header, value] of Object.entries(headers)) upload.setRequestHeader(header, value);
        upload.upload.onprogress = (event) => {
          heard();
          if (event.lengthComputable) onProgress?.(event.loaded / event.total);
        };
        upload.onload = () => {
          const answer = parsed(upload.responseText);
          if (upload.status >= 200 && upload.status < 300) resolve(answer);
          else reject(new ApiError(upload.status, detailText(answer, upload.status), path));
        };
        upload.onerror = () => reject(new ApiError(NO_RESPONSE, OFFLINE_TEXT, path));
        upload.onabort = () => reject(withdrawn(path, signal));
        signal.addEventListener('abort', withdraw);
        upload.send(file);
        // Otherwise, the listener would keep the signal in memory, and with it the file.
      }).finally(() => signal.removeEventListener('abort', withdraw));
    const given = new AbortController();
    return {
      promise: withTimeout({ ...LONG_TIMEOUT, signal: given.signal }, sending),
      abort: () => given.abort(),
    };
  }

  /** Returns the transcript of a recording. */
  async transcribe(audio: Blob, lang: 'de' | 'en', limit: TimeoutOptions = {}): Promise<string> {
    const path = `/bolm/transcribe?lang=${lang}`;
    return withTimeout(limit, async ({ signal }) => {
      const response = await this.fetched(path, {
        method: 'POST',
        headers: { ...this.signed(), 'Content-Type': audio.type || 'application/octet-stream' },
        body: audio,
        signal,
      });
      if (!response.ok) throw await errorOf(response, path);
      const answer: unknown = await response.json().catch((failure) => {
        throw notAnswered(failure, path, signal);
      });
      return isRecord(answer) && typeof answer.text === 'string' ? answer.text : '';
    });
  }

  /** Returns the text as spoken audio. */
  async speak(
    text: string,
    voice: string | null | undefined,
    lang: string,
    limit: TimeoutOptions = {},
    emotion?: string | null,
  ): Promise<ArrayBuffer> {
    const path = '/llm/tts';
    const body = { text, lang, engine: 'pocket', ...(voice && { voice }), ...(emotion && { emotion }) };
    return withTimeout(limit, async ({ signal }) => {
      const response = await this.fetched(path, {
        method: 'POST',
        headers: { ...this.signed(), 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        signal,
      });
      if (!response.ok) throw new ApiError(response.status, `HTTP ${response.status}`, path);
      return response.arrayBuffer().catch((failure) => {
        throw notAnswered(failure, path, signal);
      });
    });
  }

  /** Sends a live event. Without an open socket, it is dropped, because the next greeting reports the current state. */
  send(event: LiveEvent): void {
    if (this.live?.readyState === SOCKET_OPEN) this.live.send(JSON.stringify(event));
  }

  /** Keeps the live socket open until the returned function is called. */
  connect(...handlers: ConnectHandlers): () => void {
    return connectLive(this, ...handlers);
  }

  private signed(): Record<string, string> {
    return { Authorization: `Bearer ${this.token}`, ...this.ctxHeaders() };
  }

  private async fetched(path: string, init: RequestInit): Promise<Response> {
    if (this.ended) return new Response(null, { status: 401 });
    const url = this.apiBase + path;
    try {
      return await (takeEarlyResponse(url, init) ?? this.network.fetch(url, init));
    } catch (failure) {
      throw notAnswered(failure, path, init.signal);
    }
  }
}

const messageOf = (failure: unknown) => (failure instanceof Error && failure.message) || OFFLINE_TEXT;

function notAnswered(failure: unknown, path: string, signal?: AbortSignal | null): ApiError {
  return signal?.aborted ? withdrawn(path, signal) : new ApiError(NO_RESPONSE, messageOf(failure), path);
}

const withdrawn = (path: string, signal: AbortSignal): ApiError =>
  isTimeout(signal)
    ? new ApiError(NO_RESPONSE, TIMED_OUT_TEXT, path)
    : new ApiError(ABORTED, ABORTED_TEXT, path);

/** The error for a response that can't be read. It isn't a network failure, so its status is that of a success. */
const unreadable = (path: string) => new ApiError(UNREADABLE, 'unreadable answer', path);

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

function detailText(answer: unknown, status: number): string {
  return isRecord(answer) && typeof answer.detail === 'string' ? answer.detail : `HTTP ${status}`;
}

async function errorOf(response: Response, path: string): Promise<ApiError> {
  const fallback = `HTTP ${response.status}`;
  let answer: unknown;
  try {
    answer = await response.json();
  } catch {
    return new ApiError(response.status, response.statusText || fallback, path, undefined, null);
  }
  const data = isRecord(answer) ? answer : null;
  const detail = data?.detail;
  const message = isRecord(detail) && typeof detail.message === 'string' ? detail.message : '';
  const text = typeof detail === 'string' ? detail : message || JSON.stringify(detail ?? answer);
  return new ApiError(response.status, text || fallback, path, isRecord(detail) ? detail : undefined, data);
}

/** Reports errors that concern the whole page. A refused organisation only counts if it is still the current one. */
function announce(error: ApiError, sameContext: boolean): void {
  if (error.isAuth) emitPageEvent('bolm-unauthorised');
  if (error.emailUnverified) emitPageEvent('bolm-email-verify');
  if (error.legalConsentRequired) emitPageEvent('bolm-legal-consent');
  if (error.orgForbidden && sameContext) fireOrgForbidden();
}
