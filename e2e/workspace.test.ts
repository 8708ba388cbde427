/*
 * Runs the application against a test service whose state the tests read and change directly, and
 * checks what the person sees when the connection, the session or the access is lost. Before each
 * test, a signed-in application is started. A test then changes the service through `app.service`,
 * for example by cutting sockets or posting a message as Paul, and waits for the effect on the
 * page.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { holdClock, openChannel, startSignedIn } from './person';

/**
 * Both are replaced before each test. The restart test also replaces `page` itself, because the
 * old one belongs to the application that was closed.
 */
let app: RunningApp;
let page: Page;
beforeEach(async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
});

const paul = { type: 'user', id: 'u_paul', name: 'Paul' } as const;

/**
 * Throws for an unknown name, so that a misspelt channel fails here and not later as a missing
 * message.
 */
const channelNamed = (name: string) => {
  const channel = [...app.service.state.channels.values()].find((each) => each.name === name);
  if (!channel) throw new Error(`No channel ${name}`);
  return channel;
};

test('messages missed without a connection appear in every channel once it is back', async () => {
  // Visiting both leaves "ideen" open and "technik" already loaded, so the test covers the channel
  // in view as well as one that is only returned to.
  await openChannel(page, 'technik');
  await openChannel(page, 'ideen');
  // Cutting alone wouldn't be enough: the page could reconnect before the messages are posted, and
  // would then receive them live. The button shows that the page has noticed the loss.
  app.service.switches.set({ refuseSockets: 'early', cutSockets: true });
  await page.getByRole('button', { name: /now/i }).waitFor();
  for (const name of ['technik', 'ideen']) {
    app.service.say({ channel: channelNamed(name), author: paul, content: `Missed in ${name}` });
  }
  app.service.switches.set({ refuseSockets: null });
  // The application reconnects by itself.
  await page.getByText('Missed in ideen').waitFor();
  await openChannel(page, 'technik');
  await page.getByText('Missed in technik').waitFor();
});

test('after the computer sleeps, missed messages appear although the connection still seems open', async () => {
  // While the page is still starting, it would load the message anyway.
  await page.waitForLoadState('networkidle');
  const { live } = app.service.service;
  // The service forgets its connections without closing them here, so the next message reaches
  // nobody live and the page gets no sign of a loss.
  live.connections.clear();
  app.service.say({ channel: channelNamed('allgemein'), author: paul, content: 'Good morning' });
  // Waking up has to trigger the check. The wait below is shorter than a full interval of the
  // regular one.
  await app.control.power('resume');
  // By itself, the page checks its connection only every 25 seconds.
  await page.getByText('Good morning').waitFor({ timeout: 20_000 });
});

test('a message that arrives in the open channel counts as read, even right after the start', async () => {
  const { id } = channelNamed('allgemein');
  const mira = app.service.state.userByEmail('mira@example.com')!;
  app.service.say({ channel: channelNamed('allgemein'), author: paul, content: 'Just now' });
  await page.getByText('Just now').waitFor();
  // Polls, because the service may learn that the message was read only after the page has shown
  // it.
  await expect.poll(() => app.service.service.reads.unread(mira.id, id, null)).toBe(0);
});

test('when an organisation denies access, the application leaves it, and reloads only once', async () => {
  const organisation = page.getByText(/^Nordlicht/).first();
  await organisation.waitFor();
  await holdClock(page);
  // Each load of the page requests the profile, so the number of these requests tells how often it
  // has loaded.
  const loads = () => app.service.requests.filter((request) => request.path === '/auth/user/profile').length;
  const loaded = loads();
  const field = page.locator('main textarea');
  await field.fill('For everyone');
  // With this number instead of `true`, the page must leave the organisation, and not reconnect as
  // in the first test.
  app.service.switches.set({ cutSockets: 4403 });
  await organisation.waitFor({ state: 'hidden' });
  await page.getByText('You no longer have access to “Nordlicht Leuchten”').waitFor();
  // Leaves time for an unwanted second reload, because the count below is compared only once.
  await page.waitForTimeout(500);
  // Typing must not continue in the message field of the next organisation.
  await expect(page.evaluate(() => document.activeElement?.tagName)).resolves.toBe('BODY');
  expect(loads()).toBe(loaded + 1);
  // The unsent text isn't lost, because the person can copy it, even much later.
  await page.clock.fastForward(60_000);
  await page.getByRole('button', { name: 'Copy text' }).click();
  // Pasting into the field of the next organisation shows what was really copied. The exact
  // comparison also proves that the field was empty before.
  await field.click();
  await page.keyboard.press('Control+V');
  await expect.poll(() => field.inputValue()).toBe('For everyone');
});

test('after a restart, the last channel and its thread are open', async () => {
  await openChannel(page, 'werkstatt');
  // Any message with replies will do. A message without a reply count is treated as having none.
  const root = [...(app.service.state.messages.get(channelNamed('werkstatt').id) ?? [])].find(
    (message) => (message.reply_count ?? 0) > 0,
  );
  if (!root) throw new Error('The demo data has no thread here');
  await page.locator(`#msg-${root.id}`).getByRole('button', { name: /repl/i }).first().click();
  await page.locator('.panel').waitFor();
  await app.restart();
  page = await app.page();
  await page.getByRole('heading', { name: 'werkstatt' }).waitFor();
  // The panel may mark the thread's first message in either way, and `first()` keeps the wait
  // valid if several elements match.
  await page.locator(`.panel #msg-${root.id}, .panel [data-message-id="${root.id}"]`).first().waitFor();
});

// The page can learn about the ended session in two ways: "with" cuts the socket, so that
// reconnecting fails, and "without" clicks a channel while the connection stays up.
test.each(['with', 'without'])(
  'a session that the service has ended leads back to the sign-in, %s a disconnect',
  async (line) => {
    const { token } = (await page.evaluate(() => window.bolmBridge?.getConfig())) ?? {};
    // Ends the session only on the service. The page still holds its token and has to find out by
    // itself.
    app.service.service.accounts.signOut(token ?? '');
    if (line === 'with') app.service.switches.set({ cutSockets: true });
    else await page.locator('.sidebar').getByText('technik', { exact: true }).first().dispatchEvent('click');
    await page.locator('input[type=email]').waitFor();
    // The sign-in must replace the channel view, not just appear along with it.
    await expect.poll(() => page.getByRole('heading', { name: 'allgemein' }).count()).toBe(0);
  },
);

test('a channel that can’t load because the session has ended offers to sign in again', async () => {
  // Only requests for messages fail here. The session itself still exists, so the offer must come
  // from the channel's own failed load.
  app.service.switches.set({ rules: [{ path: '*/messages', fail: { status: 401 } }] });
  await openChannel(page, 'technik');
  await page.getByRole('button', { name: 'Sign in again' }).click();
  await page.locator('input[type=email]').waitFor();
});
