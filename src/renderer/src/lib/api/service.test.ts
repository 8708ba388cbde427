// @vitest-environment node
import { type RunningService, startService } from 'service-standin/service';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { ApiClient } from './api-client';
import type { LiveEvent } from './live-socket';

/** These tests use real network connections, to check the assumptions behind the fakes in the other tests. */

let service: RunningService;
let api: ApiClient;

beforeAll(async () => {
  service = await startService({ pace: 0.01 });
  const signIn = await fetch(`${service.url}/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'mira@example.com', password: 'bolm-demo-2026' }),
  });
  const { token } = (await signIn.json()) as { token: string };
  api = new ApiClient(service.url, service.wsUrl, token, {
    // The class from `ws` has other types than the browser's WebSocket, hence the cast through
    // unknown.
    createSocket: (url) => new WebSocket(url) as unknown as globalThis.WebSocket,
  });
  // Null chooses the personal context, which is different from never setting one.
  api.setContext(null);
});

afterAll(() => service.close());
// The switches belong to the one service that all tests share. Without the reset, a failure set by
// one test would also hit the next.
beforeEach(() => service.switches.reset());

test('a message that was sent by REST arrives as a live event', async () => {
  const [channel] = await api.listChannels();
  const events: LiveEvent[] = [];
  const states: string[] = [];
  const stop = api.connect(
    (event) => events.push(event),
    (state) => states.push(state),
    () => [{ type: 'notify.subscribe' }],
  );
  // The message may only be sent once the connection is live. An event from before that could be
  // lost, and the test would then fail at random.
  await vi.waitFor(() => expect(states).toContain('live'));
  const { id } = await api.postMessage(channel!.id, { content: 'Grüße 👋' });
  // The event comes over another connection than the response to the POST, so their order is open
  // and the test has to wait for it.
  await vi.waitFor(() =>
    expect(events).toContainEqual({
      type: 'message.created',
      data: expect.objectContaining({ id, content: 'Grüße 👋' }),
    }),
  );
  stop();
});

// Each row gives the switches of the service and the fields that the error must have. A service
// that can't be reached yields status 0, because there is no HTTP status.
test.each([
  [
    'refuses the request',
    { rules: [{ path: '/orgs', fail: { status: 403, body: { detail: 'No' } } }] },
    { status: 403, message: 'No' },
  ],
  [
    'returns an HTML error page',
    { rules: [{ path: '/orgs', fail: { status: 500, html: '<h1>Oops</h1>' } }] },
    { status: 500, message: 'Internal Server Error', data: null },
  ],
  ['can’t be reached', { dead: true }, { status: 0, path: '/orgs' }],
])('a request fails with the right error if the service %s', async (_name, switches, failure) => {
  service.switches.set(switches);
  await expect(api.listOrgs()).rejects.toMatchObject(failure);
});
