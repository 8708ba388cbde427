import { net } from 'electron';
import { expect, test, vi } from 'vitest';
import { ServiceLink } from './service-link';

vi.mock('../session/session', () => ({ getAuthToken: () => 'token' }));

test('ignores invalid messages from the service, which could otherwise crash the application', async () => {
  let socket = {} as { onmessage(event: { data: string }): void };
  class Socket {
    readyState = 1;
    onclose = () => {};
    constructor() {
      socket = this as unknown as typeof socket;
    }
    send() {}
    close() {
      this.onclose();
    }
  }
  vi.spyOn(net, 'WebSocket', 'get').mockReturnValue(Socket as never);
  const heard: string[] = [];
  const link = new ServiceLink('mcp', {
    hello: () => ({}),
    heard: (type) => void heard.push(type),
    changed() {},
  });
  link.start();
  const noText = { toString: 1, valueOf: 1 };
  const say = (message: unknown) => socket.onmessage({ data: JSON.stringify(message) });
  for (const invalid of [null, 7, [], {}, { type: noText }, { type: ['connected'], data: { user_id: 'u' } }])
    say(invalid);
  expect(heard).toEqual([]);
  for (const data of [null, 7, { user_id: noText }, { user_id: ['u'] }]) say({ type: 'connected', data });
  expect([link.userId, link.online]).toEqual(['', false]);
  say({ type: 'connected', data: { user_id: 7 } });
  expect([link.userId, link.online]).toEqual(['7', true]);
  await link.stop();
});
