// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { endSession, startSession } from './session';
import { getApi, getState } from './state';
import { TestService } from './testing/service';

test('a session that ends while it starts loads nothing any more', async () => {
  const service = new TestService();
  const client = Object.assign(getApi()!, {
    setContext: () => {},
    connect: () => () => {},
    listOrgs: async () => [],
  });
  // Keeps the status request open until the test resolves it, so that the session can end in the
  // middle of its start.
  let answer = () => {};
  const status = { verified: true, email: 'mira@example.com', resend_available_at: null };
  client.getEmailStatus = () =>
    new Promise((resolve) => {
      // The request must have begun before `answer()` is called, because the initial function
      // resolves nothing and `started` would then stay pending.
      answer = () => resolve(status);
    });
  const started = startSession(client, undefined);
  endSession();
  answer();
  await started;
  await startSession(undefined, undefined);
  expect(getState().phase).toBe('nosession');
  expect(service.count('listChannels')).toBe(0);
});
