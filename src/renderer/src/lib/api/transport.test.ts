// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { deleteWithRetry, throwUnlessDone, throwUnlessGone, toApiError } from './api-error';
import { setClientName } from './client-name';
import { requestEarly, requestHeaders } from './early-responses';
import { onOrgForbidden } from './org-forbidden';
import { LONG_TIMEOUT } from './timeout';
import { Transport } from './transport';

/**
 * Vitest moves `vi.mock` above the imports, so the spy has to be created by `vi.hoisted` to exist
 * by then. It isn't reset between tests, which is why they look only at its last call.
 */
const withdrawError = vi.hoisted(() => vi.fn());
vi.mock('bolm-ui/toast', () => ({ withdrawError }));

const clientFetching = (fetch: typeof globalThis.fetch) =>
  new Transport('https://api.test', 'wss://x', 'tok', { fetch });
/**
 * Creates a new response for each request, because the body of a response can be read only once.
 */
const answering = (...answer: ConstructorParameters<typeof Response>) =>
  clientFetching(async () => new Response(...answer));
/**
 * Turns the outcome around: the promise resolves with the error, or with null if the request
 * succeeded. It also handles the rejection at once, so a test can advance the time before it looks
 * at the error.
 */
const failure = (promise: Promise<unknown>) => promise.then(() => null, toApiError);

describe('headers', () => {
  // The client name is shared by all clients of the module, so it would otherwise show up in the
  // headers of later tests.
  afterEach(() => setClientName(null));

  // Returns the headers that reached `fetch`. The context has three cases: undefined sends no
  // `X-Bolm-Org`, null sends "personal", and an id is sent as it is.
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

  test('without a client name, a context and a body, their headers are omitted', async () => {
    expect(await headersOf((client) => client.req('GET', '/x'))).toEqual({
      Authorization: 'Bearer tok',
      'X-Zavi-Features': 'setup-guide, tiles',
    });
  });

  test('the client name, the context and the content type are sent', async () => {
    setClientName('mac');
    expect(await headersOf((client) => client.req('POST', '/x', {}), null)).toEqual({
      Authorization: 'Bearer tok',
      'X-Zavi-Features': 'setup-guide, tiles',
      'X-Zavi-Client': 'mac',
      'X-Bolm-Org': 'personal',
      'Content-Type': 'application/json',
    });
  });

  test('requests for speech contain neither features nor the client name', async () => {
    setClientName('mac');
    expect(await headersOf((client) => client.speak('hi', null, 'de'), 'o1')).toEqual({
      Authorization: 'Bearer tok',
      'X-Bolm-Org': 'o1',
      'Content-Type': 'application/json',
    });
  });
});

describe('failures', () => {
  // The rows differ in where the message comes from. Only a detail that is an object with a
  // message is split into its fields; other details and bodies are shown as JSON. An empty detail
  // leaves nothing to show, so the message falls back to the status.
  test.each([
    ['a text as detail', { detail: 'Gone' }, { message: 'Gone', detail: undefined }],
    [
      'a detail with a message',
      { detail: { message: 'Because', code: 'x' } },
      { message: 'Because', code: 'x' },
    ],
    ['a detail without a message', { detail: { code: 'x' } }, { message: '{"code":"x"}' }],
    ['a list as detail', { detail: [{ loc: 'a' }] }, { message: '[{"loc":"a"}]', detail: undefined }],
    ['no detail', { error: 'e', code: 'top' }, { message: '{"error":"e","code":"top"}', code: 'top' }],
    ['an empty detail', { detail: '' }, { message: 'HTTP 418' }],
  ])('the error message is taken from a response with %s', async (_name, body, expected) => {
    // The path in the error keeps its query, and `data` holds the whole body, not just the detail.
    const error = await failure(answering(JSON.stringify(body), { status: 418 }).req('GET', '/x?y=1'));
    expect(error).toMatchObject({ status: 418, path: '/x?y=1', data: body, ...expected });
  });

  // HTML can't be parsed as JSON, so `data` is null and the page's markup never becomes the
  // message. The status text is used, or the number if that is empty.
  test.each([
    [{ status: 500, statusText: 'Internal Server Error' }, 'Internal Server Error'],
    [{ status: 502 }, 'HTTP 502'],
  ])('for an HTML response with %j, the error message is %j', async (init, message) => {
    const error = await failure(answering('<html>', init).req('GET', '/x'));
    expect(error).toMatchObject({ status: init.status, message, data: null });
  });

  test.each([
    ['the same request', { text: 'a' }, 'o1', true],
    ['one with another body', { text: 'b' }, 'o1', false],
    ['one in another context', { text: 'a' }, null, false],
  ])('an error is withdrawn only when the same request works: %s', async (_, body, org, isSame) => {
    // The failed request is made for "o1" through its options, without setting the context of the
    // client.
    const error = await failure(
      answering('{}', { status: 500 }).req('POST', '/x', { text: 'a' }, { org: 'o1' }),
    );
    await answering('{}').req('POST', '/x', body, { org });
    // The failure and the success come from two separate clients, yet `toBe` has to find the same
    // value. So `request` must follow from the method, path, body and organisation, and not be an
    // object of one client.
    expect(withdrawError.mock.lastCall![0] === error!.request).toBe(isSame);
  });

  // The 404 is itself a failed request, so no success withdraws the error. `throwUnlessGone` has
  // to do that, and it returns here without throwing.
  test('an error about a deletion is withdrawn when a retry finds that the object is gone', async () => {
    const gone = await failure(answering('{}', { status: 404 }).req('DELETE', '/x'));
    throwUnlessGone(gone);
    expect(withdrawError).toHaveBeenLastCalledWith(gone!.request);
  });

  test('a request without a response fails with status 0', async () => {
    const dead = clientFetching(() => Promise.reject(new TypeError('Failed to fetch')));
    expect(await failure(dead.req('GET', '/x'))).toMatchObject({
      status: 0,
      message: 'Failed to fetch',
      path: '/x',
    });
    // An error with an empty message would show the person nothing, so a general text replaces it.
    const silent = clientFetching(() => Promise.reject(new Error('')));
    expect(await failure(silent.req('GET', '/x'))).toMatchObject({ status: 0, message: 'Netzwerkfehler' });
  });

  test('errors that concern the whole page are also reported to it', async () => {
    const heard: string[] = [];
    const hear = (event: Event) => heard.push(event.type);
    window.addEventListener('bolm-email-verify', hear);
    window.addEventListener('bolm-legal-consent', hear);
    const end = onOrgForbidden(() => heard.push('org'));
    const refused = (body: unknown) =>
      failure(answering(JSON.stringify(body), { status: 403 }).req('GET', '/x'));
    expect((await refused({ detail: { code: 'email_unverified' } }))?.emailUnverified).toBe(true);
    expect((await refused({ code: 'legal_consent_required' }))?.legalConsentRequired).toBe(true);
    // With the code inside `detail`, the refusal is reported.
    await refused({ detail: { code: 'org_forbidden' } });
    // With the code at the top level, the error still carries it, but nothing is reported. That is
    // why "org" appears only once in the list below.
    expect((await refused({ code: 'org_forbidden' }))?.code).toBe('org_forbidden');
    expect(heard).toEqual(['bolm-email-verify', 'bolm-legal-consent', 'org']);
    // The window and the list of listeners outlive the test, so the listeners have to be removed.
    window.removeEventListener('bolm-email-verify', hear);
    window.removeEventListener('bolm-legal-consent', hear);
    end();
  });

  test('a refusal for the previous organisation isn’t reported once the context has changed', async () => {
    const heard = vi.fn();
    const end = onOrgForbidden(heard);
    const client = answering(JSON.stringify({ detail: { code: 'org_forbidden' } }), { status: 403 });
    client.setContext('old');
    // The request isn't awaited yet, so the context changes while it is open. The error keeps its
    // meaning for the caller, and only the report to the page is dropped.
    const late = failure(client.req('GET', '/x'));
    client.setContext('new');
    expect((await late)?.orgForbidden).toBe(true);
    expect(heard).not.toHaveBeenCalled();
    end();
  });

  // Status and code must both match: the right code with 403 gives null, and so does another code
  // with 428.
  test.each([
    [428, 'module_privacy_required', 'required'],
    [428, 'module_privacy_unavailable', 'unavailable'],
    [428, 'other', null],
    [403, 'module_privacy_required', null],
  ])('for status %i and the code %s, the privacy requirement is %j', async (status, code, expected) => {
    const error = await failure(answering(JSON.stringify({ code }), { status }).req('GET', '/x'));
    expect(error?.privacyRequired).toBe(expected);
  });
});

describe('an unresponsive connection', () => {
  // The fake timers also control `Date.now`, so the durations measured below are exact.
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  /** Sends no response until the request is aborted. Then fails like the browser's own function. */
  const silence: typeof fetch = (_url, init) =>
    new Promise((_, reject) => {
      // The error is named "AbortError" even after a timeout. The client has to take the real
      // cause from the signal, or the tests would not see "timed out".
      init?.signal?.addEventListener('abort', () => reject(new DOMException('aborted', 'AbortError')));
    });
  /** Returns the error with which a request fails, and after how many seconds. */
  async function endOf(request: Promise<unknown>) {
    const start = Date.now();
    const end = failure(request).then((error) => ({
      status: error?.status,
      message: error?.message,
      after: (Date.now() - start) / 1000,
    }));
    // This has to be longer than the latest end that a test expects, which is 300 seconds. A
    // request still open after that would keep `end` pending, as the fake time no longer moves.
    await vi.advanceTimersByTimeAsync(400_000);
    return end;
  }

  test('makes requests time out, later if the service has to wait for something else', async () => {
    const client = clientFetching(silence);
    const lost = { status: 0, message: 'timed out' };
    expect(await endOf(client.req('POST', '/x', {}))).toEqual({ ...lost, after: 60 });
    expect(await endOf(client.req('POST', '/x', {}, LONG_TIMEOUT))).toEqual({ ...lost, after: 300 });
    // No timer may be left behind once the requests have ended.
    expect(vi.getTimerCount()).toBe(0);
  });

  test('doesn’t change the time limit of the caller', async () => {
    const client = clientFetching(silence);
    const limit = new AbortController();
    // The first request is lost after 60 seconds, and only then does the caller's limit of 30
    // seconds begin, so the end comes after 90. Status -1 shows that the caller aborted the second
    // request, and not its own timeout.
    const afterSilence = client.req('GET', '/x').catch(() => {
      setTimeout(() => limit.abort(), 30_000);
      return client.req('POST', '/x', {}, { signal: limit.signal });
    });
    expect(await endOf(afterSilence)).toMatchObject({ status: -1, after: 90 });
  });

  test('also makes an early request time out', async () => {
    vi.stubGlobal('fetch', silence);
    // The client's own `fetch` fails with "asked twice", so the expected timeout can come only
    // from the early request, which went through the global `fetch`.
    const client = clientFetching(() => Promise.reject(new Error('asked twice')));
    requestEarly('https://api.test/x', requestHeaders('tok', undefined));
    expect(await endOf(client.req('GET', '/x'))).toMatchObject({ message: 'timed out', after: 60 });
    vi.unstubAllGlobals();
  });

  test('allows more time for a response that has begun', async () => {
    // Returns the response at once, but its body brings a piece only every 50 seconds. If it isn't
    // whole, the body stays open after the last piece.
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
    // The fourth piece arrives after 200 seconds, far beyond the 60 allowed for a response to
    // begin.
    await vi.advanceTimersByTimeAsync(200_000);
    expect(await whole).toEqual(['ä']);
    // The last piece comes after 100 seconds, yet the end is at 300 and not at 400. The longer
    // limit counts from the start of the response, and pieces don't restart it.
    expect(await endOf(slowly(['["', 'ä'], false).req('GET', '/x'))).toMatchObject({
      message: 'timed out',
      after: 300,
    });
  });

  test('doesn’t shorten the timeout of the next request', async () => {
    // Answers after 50 seconds, unless the request is aborted before.
    const slowly: typeof fetch = async (...request) => {
      const answer = new Promise((done) => setTimeout(done, 50_000));
      await Promise.race([silence(...request), answer]);
      return new Response('1');
    };
    const lost = clientFetching(silence).req('GET', '/x');
    const next = lost.catch(() => clientFetching(slowly).req('POST', '/x'));
    // The first request is lost after 60 seconds and the next succeeds 50 seconds later, which
    // makes 110. With only what was left of the first timeout, it would fail. The status is
    // undefined because there is no error.
    expect(await endOf(next)).toMatchObject({ status: undefined, after: 110 });
  });

  test('causes open reads to be repeated after a reconnect, but not changes', async () => {
    const asked: string[] = [];
    let isDead = true;
    const client = clientFetching((url, init) => {
      asked.push(`${init?.method} ${url}`);
      return isDead ? silence(url, init) : Promise.resolve(new Response('1'));
    });
    const question = client.req('GET', '/x');
    const change = failure(client.req('POST', '/y'));
    await vi.advanceTimersByTimeAsync(50_000);
    // The connection has to work again before the notification, because the repeated request is
    // sent in response to it.
    isDead = false;
    client.reconnected.notify();
    expect(await question).toBe(1);
    await vi.advanceTimersByTimeAsync(10_000);
    // The POST keeps its first timeout of 60 seconds. It isn't repeated, because the service may
    // already have made the change.
    expect((await change)?.timedOut).toBe(true);
    expect(asked).toEqual(['GET https://api.test/x', 'POST https://api.test/y', 'GET https://api.test/x']);
  });

  test('causes a read with an incomplete response to be repeated after a reconnect', async () => {
    let isDead = true;
    const client = clientFetching(async (_url, init) => {
      // Sends the beginning of a list and then nothing more. The headers have arrived by then, so
      // the repetition has to cover the reading of the body too.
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
    client.reconnected.notify();
    expect(await question).toEqual([1, 2]);
  });

  test('that keeps breaking doesn’t cause endless retries', async () => {
    const asked = vi.fn(silence);
    const client = clientFetching(asked);
    const breaks = setInterval(() => client.reconnected.notify(), 30_000);
    // Reconnects after 30, 60 and 90 seconds each repeat the request and restart its timeout. The
    // fourth attempt ignores further reconnects and times out 60 seconds later, at 150.
    expect(await endOf(client.req('GET', '/x'))).toMatchObject({ message: 'timed out', after: 150 });
    expect(asked).toHaveBeenCalledTimes(4);
    clearInterval(breaks);
  });

  test('causes only one retry for identical requests, and lets a slow response through', async () => {
    // Each response takes 40 seconds, but the line breaks every 20. If every break started the
    // request again, none would ever be answered.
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
      // Cleared before the reconnect, so that the count covers only the requests which this
      // reconnect causes.
      asked.mockClear();
      client.reconnected.notify();
      // After a reconnect, the page requests the same data again.
      answers.push(client.req('GET', '/x'));
      // Moves no time, but lets the pending promises run, so that repeated requests are sent
      // before they are counted.
      await vi.advanceTimersByTimeAsync(0);
      requests.push(asked.mock.calls.length);
    }
    expect(requests).toEqual([1, 1, 1, 1, 1, 1]);
    await vi.advanceTimersByTimeAsync(40_000);
    // All eight callers get the response: the first two and the one added at each of the six
    // breaks.
    expect(await Promise.all(answers)).toEqual(answers.map(() => 1));
  });

  test('doesn’t leave a request without a response when a newer identical one is aborted', async () => {
    let isDead = true;
    const client = clientFetching((...request) =>
      isDead ? silence(...request) : Promise.resolve(new Response('1')),
    );
    const question = client.req('GET', '/x');
    const other = new AbortController();
    await vi.advanceTimersByTimeAsync(10_000);
    client.reconnected.notify();
    // This identical request is newer, so the first one waits for its response and isn't sent
    // again itself.
    const withdrawn = failure(client.req('GET', '/x', undefined, { signal: other.signal }));
    await vi.advanceTimersByTimeAsync(10_000);
    isDead = false;
    // The abort concerns only the caller of the newer request. The first one must not fail with
    // it, but has to be sent again, which now works.
    other.abort();
    expect((await withdrawn)?.status).toBe(-1);
    expect(await question).toBe(1);
  });

  test('allows only a short time to check whether a change was made', async () => {
    const client = clientFetching(silence);
    const change = client
      .req('POST', '/x')
      .catch((lost) => throwUnlessDone(lost, () => client.req('GET', '/x')));
    // The lost change takes 60 seconds and the check after it only 15 more, so the person doesn't
    // wait for two full timeouts. The same holds for the retry of a deletion below.
    expect(await endOf(change)).toMatchObject({ message: 'timed out', after: 75 });
    expect(await endOf(deleteWithRetry(() => client.req('DELETE', '/x')))).toMatchObject({ after: 75 });
  });
});

// An empty body isn't valid JSON, so it has to be recognised before parsing, with status 204 as
// well as 200.
test('an empty response succeeds and returns undefined', async () => {
  expect(await answering(null, { status: 204 }).req('DELETE', '/x')).toBeUndefined();
  expect(await answering('').req('POST', '/x')).toBeUndefined();
});

test('the path of a file becomes absolute, and an absolute address stays the same', () => {
  const client = answering('');
  // The scheme in capitals checks that upper and lower case are treated alike.
  expect(client.assetUrl('HTTPS://other/x')).toBe('HTTPS://other/x');
  expect(client.assetUrl('/bolm/attachments/1')).toBe('https://api.test/bolm/attachments/1');
});

describe('speech', () => {
  test('a request that the caller aborts fails as aborted', async () => {
    const abort = new AbortController();
    abort.abort();
    // The error is a plain one without the name "AbortError", so status -1 can come only from the
    // caller's signal.
    const gone = clientFetching(() => Promise.reject(new Error('aborted')));
    expect(await failure(gone.speak('hi', null, 'de', { signal: abort.signal }))).toMatchObject({
      status: -1,
      path: '/llm/tts',
    });
  });

  test('the request contains only the given options', async () => {
    let body: unknown;
    const client = clientFetching(async (_url, init) => {
      body = init?.body;
      return new Response(new Uint8Array([1, 2]));
    });
    const audio = await client.speak('hi', 'nora', 'de');
    expect(new Uint8Array(audio)).toEqual(new Uint8Array([1, 2]));
    // The exact text is compared, so an additional key or another order would fail. The engine is
    // sent although the caller doesn't choose it.
    expect(body).toBe('{"text":"hi","lang":"de","engine":"pocket","voice":"nora"}');
  });
});

describe('uploads', () => {
  /** The parts of `XMLHttpRequest` that an upload uses. The test decides when and how it ends. */
  class FakeUpload {
    upload: { onprogress?: (event: Partial<ProgressEvent>) => void } = {};
    headers: Record<string, string> = {};
    opened = '';
    sent: unknown;
    status = 0;
    responseText = '';
    /**
     * The client replaces these handlers. Until then they do nothing, so the fake can call them
     * without a check.
     */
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
    /**
     * Reports the abort immediately, before the call returns.
     */
    abort = () => this.onabort();
    answer(status: number, text: string) {
      // Status and text must be in place first, because the `onload` handler reads them.
      Object.assign(this, { status, responseText: text });
      this.onload();
    }
  }

  let request: FakeUpload;
  let client: Transport;
  const file = new Blob(['abc']);

  // Each test gets a new request, so headers and handlers of an earlier upload can't remain.
  beforeEach(() => {
    request = new FakeUpload();
    client = new Transport('https://api.test', 'wss://x', 'tok', {
      createUpload: () => request as unknown as XMLHttpRequest,
    });
    client.setContext('o1');
  });

  test('an upload sends the raw file and reports its progress', async () => {
    const progress = vi.fn();
    const { promise } = client.uploadAttachment('c 1', file, 'ä b.txt', progress);
    // The id and the name are encoded as in a form: a space becomes `+`, and "ä" becomes its two
    // UTF-8 bytes.
    expect(request).toMatchObject({
      opened: 'POST https://api.test/bolm/attachments?channel_id=c+1&name=%C3%A4+b.txt',
      headers: {
        Authorization: 'Bearer tok',
        'X-Bolm-Org': 'o1',
        'Content-Type': 'application/octet-stream',
      },
      sent: file,
    });
    // Without a known length, the share would be 1 / 0, so this event must not be reported. The
    // next one gives 1 / 4 = 0.25.
    request.upload.onprogress?.({ lengthComputable: false, loaded: 1, total: 0 });
    request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 });
    expect(progress.mock.calls).toEqual([[0.25]]);
    request.answer(201, '{"id":"a"}');
    expect(await promise).toEqual({ id: 'a' });
  });

  test('an upload times out only when there is no more progress', async () => {
    vi.useFakeTimers();
    const { promise } = client.uploadAttachment('c', file, 'a');
    const end = failure(promise);
    // Nine minutes are longer than the limit of 300 seconds, so the upload survives only because
    // each progress event restarts it.
    for (let minute = 0; minute < 9; minute++) {
      await vi.advanceTimersByTimeAsync(60_000);
      request.upload.onprogress?.({ lengthComputable: true, loaded: minute, total: 9 });
    }
    await vi.advanceTimersByTimeAsync(299_000);
    // One second before the limit, exactly one timer is waiting: the earlier ones were cleared,
    // and the upload hasn't ended.
    expect(vi.getTimerCount()).toBe(1);
    await vi.advanceTimersByTimeAsync(1_000);
    expect((await end)?.timedOut).toBe(true);
    vi.useRealTimers();
  });

  test('aborting a completed upload has no effect', async () => {
    const { promise, abort } = client.uploadAttachment('c', file, 'a');
    request.answer(201, '{"id":"a"}');
    await promise;
    // The spy is set up after the upload is complete, so it sees only what the late abort does.
    const aborted = vi.spyOn(request, 'abort');
    abort();
    expect(aborted).not.toHaveBeenCalled();
  });

  // The rows cover the three ways in which a request can end: `onload` with an error status,
  // `onerror` without any response, and `onabort`. Only the first has an HTTP status; the others
  // give 0 and -1.
  test.each([
    ['refused', () => request.answer(413, '{"detail":"Too big"}'), { status: 413, message: 'Too big' }],
    ['refused with an HTML page', () => request.answer(502, '<html>'), { status: 502, message: 'HTTP 502' }],
    ['offline', () => request.onerror(), { status: 0, message: 'Netzwerkfehler' }],
    ['aborted', () => request.abort(), { status: -1, message: 'abgebrochen' }],
  ])('an upload fails with the right error when it is %s', async (_name, end, expected) => {
    const { promise } = client.uploadAttachment('c', file, 'a');
    end();
    expect(await failure(promise)).toMatchObject(expected);
  });
});
