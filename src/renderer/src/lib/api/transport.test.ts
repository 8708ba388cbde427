// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { orHappened, removeSurely, toApiError } from './api-error';
import { setClientName } from './client-name';
import { askEarly, requestHeaders } from './early-answers';
import { onOrgForbidden } from './org-forbidden';
import { PATIENTLY } from './patience';
import { Transport } from './transport';

const clientFetching = (fetch: typeof globalThis.fetch) =>
  new Transport('https://api.test', 'wss://x', 'tok', { fetch });
const answering = (...answer: ConstructorParameters<typeof Response>) =>
  clientFetching(async () => new Response(...answer));
const failure = (promise: Promise<unknown>) => promise.then(() => null, toApiError);

describe('headers', () => {
  afterEach(() => setClientName(null));

  async function headersOf(act: (client: Transport) => Promise<unknown>, org?: string | null) {
    let headers: unknown;
    const client = clientFetching(async (_url, init) => {
      headers = init?.headers;
      return new Response('{}');
    });
    client.setContext(org);
    await act(client);
    return headers;
  }

  test('only what is known is said', async () => {
    expect(await headersOf((client) => client.req('GET', '/x'))).toEqual({
      Authorization: 'Bearer tok',
      'X-Zavi-Features': 'setup-guide, tiles',
    });
  });

  test('client, context and kind of body', async () => {
    setClientName('mac');
    expect(await headersOf((client) => client.req('POST', '/x', {}), null)).toEqual({
      Authorization: 'Bearer tok',
      'X-Zavi-Features': 'setup-guide, tiles',
      'X-Zavi-Client': 'mac',
      'X-Bolm-Org': 'personal',
      'Content-Type': 'application/json',
    });
  });

  test('speech carries neither features nor client', async () => {
    setClientName('mac');
    expect(await headersOf((client) => client.speak('hi', null, 'de'), 'o1')).toEqual({
      Authorization: 'Bearer tok',
      'X-Bolm-Org': 'o1',
      'Content-Type': 'application/json',
    });
  });
});

describe('failures', () => {
  test.each([
    ['a text', { detail: 'Gone' }, { message: 'Gone', detail: undefined }],
    [
      'a record with a message',
      { detail: { message: 'Because', code: 'x' } },
      { message: 'Because', code: 'x' },
    ],
    ['a record without one', { detail: { code: 'x' } }, { message: '{"code":"x"}' }],
    ['a list', { detail: [{ loc: 'a' }] }, { message: '[{"loc":"a"}]', detail: undefined }],
    ['no detail', { error: 'e', code: 'top' }, { message: '{"error":"e","code":"top"}', code: 'top' }],
    ['an empty text', { detail: '' }, { message: 'HTTP 418' }],
  ])('told by %s', async (_name, body, expected) => {
    const error = await failure(answering(JSON.stringify(body), { status: 418 }).req('GET', '/x?y=1'));
    expect(error).toMatchObject({ status: 418, path: '/x?y=1', data: body, ...expected });
  });

  test.each([
    [{ status: 500, statusText: 'Internal Server Error' }, 'Internal Server Error'],
    [{ status: 502 }, 'HTTP 502'],
  ])('a page instead of data: %j', async (init, message) => {
    const error = await failure(answering('<html>', init).req('GET', '/x'));
    expect(error).toMatchObject({ status: init.status, message, data: null });
  });

  test('no answer', async () => {
    const dead = clientFetching(() => Promise.reject(new TypeError('Failed to fetch')));
    expect(await failure(dead.req('GET', '/x'))).toMatchObject({
      status: 0,
      message: 'Failed to fetch',
      path: '/x',
    });
    const silent = clientFetching(() => Promise.reject(new Error('')));
    expect(await failure(silent.req('GET', '/x'))).toMatchObject({ status: 0, message: 'Netzwerkfehler' });
  });

  test('the page hears of what concerns all of it, and the call still fails', async () => {
    const heard: string[] = [];
    const hear = (event: Event) => heard.push(event.type);
    window.addEventListener('bolm-email-verify', hear);
    window.addEventListener('bolm-legal-consent', hear);
    const end = onOrgForbidden(() => heard.push('org'));
    const refused = (body: unknown) =>
      failure(answering(JSON.stringify(body), { status: 403 }).req('GET', '/x'));
    expect((await refused({ detail: { code: 'email_unverified' } }))?.emailUnverified).toBe(true);
    expect((await refused({ code: 'legal_consent_required' }))?.legalConsentRequired).toBe(true);
    await refused({ detail: { code: 'org_forbidden' } });
    expect((await refused({ code: 'org_forbidden' }))?.code).toBe('org_forbidden');
    expect(heard).toEqual(['bolm-email-verify', 'bolm-legal-consent', 'org']);
    window.removeEventListener('bolm-email-verify', hear);
    window.removeEventListener('bolm-legal-consent', hear);
    end();
  });

  test('a late refusal of the organisation before says nothing about the one that the page works in now', async () => {
    const heard = vi.fn();
    const end = onOrgForbidden(heard);
    const client = answering(JSON.stringify({ detail: { code: 'org_forbidden' } }), { status: 403 });
    client.setContext('old');
    const late = failure(client.req('GET', '/x'));
    client.setContext('new');
    expect((await late)?.orgForbidden).toBe(true);
    expect(heard).not.toHaveBeenCalled();
    end();
  });

  test.each([
    [428, 'module_privacy_required', 'required'],
    [428, 'module_privacy_unavailable', 'unavailable'],
    [428, 'other', null],
    [403, 'module_privacy_required', null],
  ])('privacy notice: %i %s', async (status, code, expected) => {
    const error = await failure(answering(JSON.stringify({ code }), { status }).req('GET', '/x'));
    expect(error?.privacyRequired).toBe(expected);
  });
});

describe('a line that is neither alive nor dead', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  /** As the browser does: nothing comes until the request is withdrawn. */
  const silence: typeof fetch = (_url, init) =>
    new Promise((_, reject) => {
      init?.signal?.addEventListener('abort', () => reject(new DOMException('aborted', 'AbortError')));
    });
  /** How a request ends, and after how many seconds. */
  async function endOf(request: Promise<unknown>) {
    const start = Date.now();
    const end = failure(request).then((error) => ({
      status: error?.status,
      message: error?.message,
      after: (Date.now() - start) / 1000,
    }));
    await vi.advanceTimersByTimeAsync(400_000);
    return end;
  }

  test('ends as a broken one, later where the service waits for others', async () => {
    const client = clientFetching(silence);
    const lost = { status: 0, message: 'timed out' };
    expect(await endOf(client.req('POST', '/x', {}))).toEqual({ ...lost, after: 60 });
    expect(await endOf(client.req('POST', '/x', {}, PATIENTLY))).toEqual({ ...lost, after: 300 });
    expect(vi.getTimerCount()).toBe(0);
  });

  test('leaves the caller their own limit', async () => {
    const client = clientFetching(silence);
    const limit = new AbortController();
    const afterSilence = client.req('GET', '/x').catch(() => {
      setTimeout(() => limit.abort(), 30_000);
      return client.req('POST', '/x', {}, { signal: limit.signal });
    });
    expect(await endOf(afterSilence)).toMatchObject({ status: -1, after: 90 });
  });

  test('also holds up what was asked at the start', async () => {
    vi.stubGlobal('fetch', silence);
    const client = clientFetching(() => Promise.reject(new Error('asked twice')));
    askEarly('https://api.test/x', requestHeaders('tok', undefined));
    expect(await endOf(client.req('GET', '/x'))).toMatchObject({ message: 'timed out', after: 60 });
    vi.unstubAllGlobals();
  });

  test('a long answer that has begun may take its time', async () => {
    const slowly = (pieces: string[], isWhole: boolean) =>
      clientFetching(async (_url, init) => {
        const body = new ReadableStream({
          async start(out) {
            init?.signal?.addEventListener('abort', () => out.error(new Error('aborted')));
            for (const piece of pieces) {
              await new Promise((next) => setTimeout(next, 50_000));
              out.enqueue(new TextEncoder().encode(piece));
            }
            if (isWhole) out.close();
          },
        });
        return new Response(body);
      });
    const whole = slowly(['["', 'ä', '"', ']'], true).req('GET', '/x');
    await vi.advanceTimersByTimeAsync(200_000);
    expect(await whole).toEqual(['ä']);
    expect(await endOf(slowly(['["', 'ä'], false).req('GET', '/x'))).toMatchObject({
      message: 'timed out',
      after: 300,
    });
  });

  test('takes no time from what is asked for next, even at once', async () => {
    const slowly: typeof fetch = async (...request) => {
      const answer = new Promise((done) => setTimeout(done, 50_000));
      await Promise.race([silence(...request), answer]);
      return new Response('1');
    };
    const lost = clientFetching(silence).req('GET', '/x');
    const next = lost.catch(() => clientFetching(slowly).req('POST', '/x'));
    expect(await endOf(next)).toMatchObject({ status: undefined, after: 110 });
  });

  test('is forgotten once there is another: what was asked on it is asked again, what was to be done is not', async () => {
    const asked: string[] = [];
    let isDead = true;
    const client = clientFetching((url, init) => {
      asked.push(`${init?.method} ${url}`);
      return isDead ? silence(url, init) : Promise.resolve(new Response('1'));
    });
    const question = client.req('GET', '/x');
    const change = failure(client.req('POST', '/y'));
    await vi.advanceTimersByTimeAsync(50_000);
    isDead = false;
    client.lineBack.tell();
    expect(await question).toBe(1);
    await vi.advanceTimersByTimeAsync(10_000);
    expect((await change)?.timedOut).toBe(true);
    expect(asked).toEqual(['GET https://api.test/x', 'POST https://api.test/y', 'GET https://api.test/x']);
  });

  test('is forgotten in the middle of an answer too', async () => {
    let isDead = true;
    const client = clientFetching(async (_url, init) => {
      const half = new ReadableStream({
        start(out) {
          out.enqueue(new TextEncoder().encode('[1,'));
          init?.signal?.addEventListener('abort', () => out.error(new Error('aborted')));
        },
      });
      return new Response(isDead ? half : '[1,2]');
    });
    const question = client.req('GET', '/x');
    await vi.advanceTimersByTimeAsync(50_000);
    isDead = false;
    client.lineBack.tell();
    expect(await question).toEqual([1, 2]);
  });

  test('that breaks again and again is not asked for ever', async () => {
    const asked = vi.fn(silence);
    const client = clientFetching(asked);
    const breaks = setInterval(() => client.lineBack.tell(), 30_000);
    expect(await endOf(client.req('GET', '/x'))).toMatchObject({ message: 'timed out', after: 150 });
    expect(asked).toHaveBeenCalledTimes(4);
    clearInterval(breaks);
  });

  test('costs a service one request for all who wait for the same, and lets its slow answer through', async () => {
    const asked = vi.fn<typeof fetch>(async (...request) => {
      const answer = new Promise((done) => setTimeout(done, 40_000));
      await Promise.race([silence(...request), answer]);
      return new Response('1');
    });
    const client = clientFetching(asked);
    const answers = [client.req('GET', '/x'), client.req('GET', '/x')];
    const requests: number[] = [];
    for (let breaks = 0; breaks < 6; breaks++) {
      await vi.advanceTimersByTimeAsync(20_000);
      asked.mockClear();
      client.lineBack.tell();
      // What may have been missed is read anew.
      answers.push(client.req('GET', '/x'));
      await vi.advanceTimersByTimeAsync(0);
      requests.push(asked.mock.calls.length);
    }
    expect(requests).toEqual([1, 1, 1, 1, 1, 1]);
    await vi.advanceTimersByTimeAsync(40_000);
    expect(await Promise.all(answers)).toEqual(answers.map(() => 1));
  });

  test('leaves nobody without an answer whose place another has taken and left', async () => {
    let isDead = true;
    const client = clientFetching((...request) =>
      isDead ? silence(...request) : Promise.resolve(new Response('1')),
    );
    const question = client.req('GET', '/x');
    const other = new AbortController();
    await vi.advanceTimersByTimeAsync(10_000);
    client.lineBack.tell();
    const withdrawn = failure(client.req('GET', '/x', undefined, { signal: other.signal }));
    await vi.advanceTimersByTimeAsync(10_000);
    isDead = false;
    other.abort();
    expect((await withdrawn)?.status).toBe(-1);
    expect(await question).toBe(1);
  });

  test('is soon given up by who asks whether a change has happened after all', async () => {
    const client = clientFetching(silence);
    const change = client.req('POST', '/x').catch((lost) => orHappened(lost, () => client.req('GET', '/x')));
    expect(await endOf(change)).toMatchObject({ message: 'timed out', after: 75 });
    expect(await endOf(removeSurely(() => client.req('DELETE', '/x')))).toMatchObject({ after: 75 });
  });
});

test('empty answers succeed with nothing', async () => {
  expect(await answering(null, { status: 204 }).req('DELETE', '/x')).toBeUndefined();
  expect(await answering('').req('POST', '/x')).toBeUndefined();
});

test('addresses of files', () => {
  const client = answering('');
  expect(client.assetUrl('HTTPS://other/x')).toBe('HTTPS://other/x');
  expect(client.assetUrl('/bolm/attachments/1')).toBe('https://api.test/bolm/attachments/1');
});

describe('speech', () => {
  test('cancelled', async () => {
    const abort = new AbortController();
    abort.abort();
    const gone = clientFetching(() => Promise.reject(new Error('aborted')));
    expect(await failure(gone.speak('hi', null, 'de', { signal: abort.signal }))).toMatchObject({
      status: -1,
      path: '/llm/tts',
    });
  });

  test('a spoken answer asks for no more than it was given', async () => {
    let body: unknown;
    const client = clientFetching(async (_url, init) => {
      body = init?.body;
      return new Response(new Uint8Array([1, 2]));
    });
    const audio = await client.speak('hi', 'nora', 'de');
    expect(new Uint8Array(audio)).toEqual(new Uint8Array([1, 2]));
    expect(body).toBe('{"text":"hi","lang":"de","engine":"pocket","voice":"nora"}');
  });
});

describe('uploads', () => {
  /** What an upload needs of the browser's request, ended by the test. */
  class FakeUpload {
    upload: { onprogress?: (event: Partial<ProgressEvent>) => void } = {};
    headers: Record<string, string> = {};
    opened = '';
    sent: unknown;
    status = 0;
    responseText = '';
    onload = () => {};
    onerror = () => {};
    onabort = () => {};
    open = (method: string, url: string) => {
      this.opened = `${method} ${url}`;
    };
    setRequestHeader = (name: string, value: string) => {
      this.headers[name] = value;
    };
    send = (body: unknown) => {
      this.sent = body;
    };
    abort = () => this.onabort();
    answer(status: number, text: string) {
      Object.assign(this, { status, responseText: text });
      this.onload();
    }
  }

  let request: FakeUpload;
  let client: Transport;
  const file = new Blob(['abc']);

  beforeEach(() => {
    request = new FakeUpload();
    client = new Transport('https://api.test', 'wss://x', 'tok', {
      createUpload: () => request as unknown as XMLHttpRequest,
    });
    client.setContext('o1');
  });

  test('sends the raw file and tells how far it is', async () => {
    const progress = vi.fn();
    const { promise } = client.uploadAttachment('c 1', file, 'ä b.txt', progress);
    expect(request).toMatchObject({
      opened: 'POST https://api.test/bolm/attachments?channel_id=c+1&name=%C3%A4+b.txt',
      headers: {
        Authorization: 'Bearer tok',
        'X-Bolm-Org': 'o1',
        'Content-Type': 'application/octet-stream',
      },
      sent: file,
    });
    request.upload.onprogress?.({ lengthComputable: false, loaded: 1, total: 0 });
    request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 });
    expect(progress.mock.calls).toEqual([[0.25]]);
    request.answer(201, '{"id":"a"}');
    expect(await promise).toEqual({ id: 'a' });
  });

  test('may take as long as it moves', async () => {
    vi.useFakeTimers();
    const { promise } = client.uploadAttachment('c', file, 'a');
    const end = failure(promise);
    for (let minute = 0; minute < 9; minute++) {
      await vi.advanceTimersByTimeAsync(60_000);
      request.upload.onprogress?.({ lengthComputable: true, loaded: minute, total: 9 });
    }
    await vi.advanceTimersByTimeAsync(299_000);
    expect(vi.getTimerCount()).toBe(1);
    await vi.advanceTimersByTimeAsync(1_000);
    expect((await end)?.timedOut).toBe(true);
    vi.useRealTimers();
  });

  test('is let go of once it is done', async () => {
    const { promise, abort } = client.uploadAttachment('c', file, 'a');
    request.answer(201, '{"id":"a"}');
    await promise;
    const aborted = vi.spyOn(request, 'abort');
    abort();
    expect(aborted).not.toHaveBeenCalled();
  });

  test.each([
    ['refused', () => request.answer(413, '{"detail":"Too big"}'), { status: 413, message: 'Too big' }],
    ['refused by a page', () => request.answer(502, '<html>'), { status: 502, message: 'HTTP 502' }],
    ['offline', () => request.onerror(), { status: 0, message: 'Netzwerkfehler' }],
    ['aborted', () => request.abort(), { status: -1, message: 'abgebrochen' }],
  ])('%s', async (_name, end, expected) => {
    const { promise } = client.uploadAttachment('c', file, 'a');
    end();
    expect(await failure(promise)).toMatchObject(expected);
  });
});
