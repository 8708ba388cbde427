/*
 * Checks how a sign-in and the person's id last across starts. Each call of start reloads the
 * modules, so memory is lost and only stored settings carry over, while asked plays the service.
 * Clearing the session after a test also stops the current session from asking again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const asked = vi.hoisted(() => vi.fn<(token: string) => Promise<string>>());
vi.mock('./person', () => ({ fetchPersonId: asked }));

let session: typeof import('./session');
const start = async ({ keyRing = 'open' } = {}) => {
  vi.resetModules();
  // Must come before requestPersonId, which already tries to read the stored token.
  (await import('desktop-standin/safe-storage')).setStorageAvailable(keyRing === 'open');
  session = await import('./session');
  session.requestPersonId();
};
beforeEach(() => start());
afterEach(() => session.clearSession());

test('the person’s id is requested until the service sends it, and is known at the next start', async () => {
  asked.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce('mira');
  const heard = vi.fn();
  session.onPersonKnown(heard);
  session.setSession('first', null);
  expect(session.getPerson()).toBe('');
  // The first request fails, so this lasts through the pause of 1000 ms before the second one.
  await session.whenPersonKnown();
  expect([session.getPerson(), heard.mock.calls.length]).toEqual(['mira', 1]);

  session.setSession('renewed', null);
  await start();
  expect([session.getPerson(), asked.mock.calls.length]).toEqual(['mira', 2]);
  session.clearSession();
  expect(session.getPerson()).toBe('');
});

test('a late response about the previous person is ignored', async () => {
  let answer = (_id: string) => {};
  asked.mockReturnValueOnce(new Promise((done) => (answer = done)));
  // This request never settles, so an id could only come from the first answer.
  asked.mockReturnValueOnce(new Promise(() => {}));
  session.setSession('of mira', null);
  session.clearSession();
  session.setSession('of tom', null);
  answer('mira');
  await new Promise(setImmediate);
  expect(session.getPerson()).toBe('');
});

test('a sign-in survives a start with a locked key ring, but one that was ended doesn’t come back', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  asked.mockResolvedValue('mira');
  session.setSession('of mira', null);
  await session.whenPersonKnown();
  await start({ keyRing: 'locked' });
  // Decryption fails, but the encrypted entry stays stored because encryption is unavailable too.
  expect(session.getAuthToken()).toBeNull();
  await start();
  expect([session.getAuthToken(), session.getPerson()]).toEqual(['of mira', 'mira']);

  for (const end of [session.clearSession, () => session.setSession('of tom', null)]) {
    session.setSession('of mira', null);
    await start({ keyRing: 'locked' });
    end();
    await start();
    // With the key ring locked, 'of tom' is held in memory only and the stored token is deleted,
    // so neither returns.
    expect(session.getAuthToken()).toBeNull();
  }
});
