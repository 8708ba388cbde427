/*
 * Drives voice calls, dictation and push-to-talk end to end, with a scripted speech service and a
 * simulated microphone. The tests share one running application, and its service keeps calls,
 * messages and speech connections from earlier tests, so checks compare with counts taken
 * beforehand or look at the newest entry. Typically a test scripts what the service will
 * recognise, opens a call window with call(), speaks, disturbs the call and polls the service for
 * the resulting message. After each test the faults are switched off and the call is ended,
 * because the next test needs to start without a call window or an open microphone.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { RunningApp } from './app';
import { plugMicrophone } from './microphone';
import { signIn, startSignedIn } from './person';

let app: RunningApp;
/**
 * The main window, not the call window. start() assigns it again after a restart, so helpers read
 * this variable at the time of use instead of keeping a copy.
 */
let page: Page;
let microphone: Awaited<ReturnType<typeof plugMicrophone>>;

/**
 * Has to run again whenever the main window was reloaded, signed out or restarted, because the
 * simulated microphone is plugged into one particular page. Waiting for the sidebar ensures that
 * the person is signed in by then.
 */
async function start(): Promise<void> {
  page = await app.page(1);
  await page.locator('.sidebar').waitFor();
  microphone = await plugMicrophone(page);
}

beforeAll(async () => {
  // The simulated Mac lacks the program that watches the talk key, so a shortcut starts and ends push-to-talk.
  ({ app } = await startSignedIn({ locale: 'en-GB', env: { ZAVI_BOLM_OS_PLATFORM: 'darwin' } }));
  await start();
});
// The application is undefined if its start failed, and the optional call keeps that first error
// from being followed by a second one.
afterAll(() => app?.close());
afterEach(async () => {
  vi.restoreAllMocks();
  const { switches, speech } = app.service;
  // The faults go first, so that a connection that a test left dead or slow doesn't disturb
  // hanging up below.
  switches.reset();
  speech.refuse = null;
  speech.behind = speech.readyAfter = 0;
  const hangUp = page.getByRole('button', { name: 'Hang up' });
  // Many tests have already ended their call, so the button may be missing.
  if (await hangUp.isVisible()) await hangUp.click();
  // An old call window that is still open would be mistaken for the new one by the next call().
  await expect.poll(callWindow).toBeUndefined();
  await expect.poll(microphone.open).toBe(0);
});

/**
 * Finds the call window by its address and gives undefined while there is none, which is how the
 * tests recognise the end of a call.
 */
const callWindow = async () => (await app.control.windows()).find(({ url }) => url.includes('/call.html'));

/**
 * Starts a call from the agent's chat in the main window and returns the page of the call window.
 * On return the service has a new call and a new speech connection, so a test can take the last
 * entry of either list as its own.
 */
async function call(name: string): Promise<Page> {
  const { calls, speech } = app.service;
  // Both lists grow over all tests, so only a length above these values proves that something new
  // has arrived.
  const before = [calls.all.length, speech.utterances.length] as const;
  await page.locator('.sidebar').getByText(name, { exact: true }).first().click();
  await page.getByRole('button', { name: `Talk to ${name}` }).click();
  await expect.poll(callWindow).toBeDefined();
  const window = await app.page((await callWindow())!.id);
  await window.locator('.call').waitFor();
  // The service may receive the speech connection and the call only after the call window has appeared.
  await expect.poll(() => speech.utterances.length).toBeGreaterThan(before[1]);
  await expect.poll(() => calls.all.length).toBeGreaterThan(before[0]);
  return window;
}

/**
 * Matches a part of the status text and waits for it. It returns at once if the status is already
 * there, so a change and the way back need two waits.
 */
const status = (window: Page, text: string) => window.locator('.call-status', { hasText: text }).waitFor();
/** Waits until the agent has finished speaking. */
const listening = (window: Page) => status(window, 'Listening');

/**
 * Collects the voice messages list by list, not sorted by time. The tests therefore take the count
 * first and read the entries behind it.
 */
const asked = () =>
  [...app.service.state.messages.values()].flat().filter(({ meta }) => meta?.via === 'voice');
const sentence = 'Can you check the small lamp for me please?';

test('spoken words are sent as a message, and the answer is read aloud from its first sentence on', async () => {
  app.service.speech.script = [sentence];
  const window = await call('Nora');
  await window.getByText('Hello, I am Nora.').waitFor();
  // Neither of these two menu commands may end the call, which has to be listening afterwards.
  await app.control.chooseInMenu('Window', 'Voice Call');
  await app.control.chooseInMenu('View', 'Reload');
  await listening(window);
  const { id } = (await callWindow())!;
  // Only the height is given. The new height must be kept as it is.
  await app.control.moveWindow({ height: 760 }, id);
  expect((await callWindow())?.bounds.height).toBe(760);
  // Not awaited yet, because the main window has to be blocked while the sentence is still being
  // spoken.
  const said = microphone.say(sentence);
  await window.locator('.call-line', { hasText: 'Can you check' }).waitFor();
  await page.evaluate(() => {
    // A screen reader must not repeat what the agent says aloud.
    document.ariaNotify = () => document.body.setAttribute('data-said-twice', '');
    // Keeps the page busy. No words may be lost during this time.
    const busyUntil = performance.now() + 700;
    // A busy loop on purpose: a timer would leave the page's thread free to process the sound.
    while (performance.now() < busyUntil);
  });
  await said;
  await status(window, 'Speaking');
  await expect.poll(async () => (await asked()).at(-1)?.content).toBe(sentence);
  await window.locator('.call-later').waitFor();
  await listening(window);
  await expect(page.locator('[data-said-twice]').count()).resolves.toBe(0);
  // The service still regards the call as running after the answer, since only hanging up or a
  // similar event sets its end.
  expect(app.service.calls.all.at(-1)).toMatchObject({ place: { kind: 'dm' }, over: null });
  // The window may close before the key is released.
  await window.keyboard.press('Escape').catch(() => {});
  await expect.poll(() => app.service.calls.all.at(-1)?.over).toBe('ended');
});

test('a person can interrupt the agent, and the agent learns which words were heard', async () => {
  app.service.speech.script = ['Wait, take the large one instead please.'];
  const window = await call('Nora');
  await listening(window);
  const { state, say } = app.service;
  const { channel_id } = app.service.calls.all.at(-1)!.place;
  // Takes the first agent of that name, whose id is needed to speak in her name below.
  const [nora] = [...state.agents.values()].filter(({ name }) => name === 'Nora');
  say({
    channel: state.channels.get(channel_id)!,
    author: state.author(nora!.id),
    content:
      'I have put the small lamp into the parcel. It will leave the house tomorrow, with all the others.',
  });
  // Waits until the answer has appeared in the window, so that the person's words really interrupt
  // it.
  await window.locator('.call-later').waitFor();
  await microphone.say('Wait, take the large one instead please.');
  await expect.poll(() => asked().at(-1)?.content).toContain('large one');
  const meta = asked().at(-1)?.meta;
  // At least one letter or digit must be reported as heard. An empty text would tell the agent
  // nothing about where it was interrupted.
  expect(meta?.voice_interrupted).toMatchObject({ heard: expect.stringMatching(/\w/) });
});

/** Sets the sentences that the service recognises, one for each new speech connection. */
function understand(...sentences: string[]): void {
  const { speech } = app.service;
  // Connections that already exist take up the first places of the script, so they are filled with
  // empty texts. After two earlier connections, understand('Yes') gives ['', '', 'Yes', ''], and
  // the third connection recognises "Yes".
  speech.script = [...speech.utterances.map(() => ''), ...sentences, ''];
}

/**
 * Returns a function of the window, so that it can stand in the tables below. The exact name
 * matters because Playwright otherwise also accepts longer labels that contain the word, in any
 * case.
 */
const press = (name: string) => (window: Page) => window.getByRole('button', { name, exact: true }).click();
/** Hangs up. The window may close before the click is reported as done. */
const endCall = (window: Page) =>
  Promise.all([window.waitForEvent('close'), press('Hang up')(window).catch(() => {})]);

// Each row has a name, the disturbance, and the words spoken after it. An empty last value means
// that the person says nothing more, and the begun sentence must be sent alone.
test.each<[string, (window: Page) => unknown, string]>([
  ['the connection drops', () => app.service.speech.cut(), 'send the invoice today'],
  [
    'the network fails for some seconds',
    () => {
      const { speech, switches } = app.service;
      // The network goes down before the connection is cut, so that attempts to reconnect fail
      // until the timer ends the outage after seven seconds.
      switches.set({ dead: true });
      speech.cut();
      setTimeout(() => switches.set({ dead: false }), 7000);
    },
    'send the invoice today',
  ],
  ['another microphone takes over', () => microphone.pull(false), 'send the invoice today'],
  ['the person mutes the call', press('Mute'), ''],
  ['the person hangs up', endCall, ''],
])('everything said is sent as one message when %s in the middle of a sentence', async (_, happens, rest) => {
  const begun = 'Please do not';
  // With "send the invoice today" this gives "Please do not send the invoice today". Without a
  // rest, trim removes the space at the end.
  const whole = `${begun} ${rest}`.trim();
  // Attempts to reconnect may use up several places of the script, so there are far more copies
  // than needed.
  understand(...Array(50).fill(whole));
  const before = asked().length;
  const window = await call('Nora');
  await listening(window);
  await microphone.say(begun);
  // The disturbance has to come after the first words were recognised. The later test with "Never"
  // covers the case before that.
  await window.locator('.call-line', { hasText: begun }).waitFor();
  await happens(window);
  if (rest) {
    // Words spoken while no microphone is open would be lost, so the person continues only when
    // exactly one is in use.
    await expect.poll(microphone.open).toBe(1);
    await microphone.say(rest);
  }
  // Comparing the whole list finds a sentence that was split into two messages as well as one that
  // was sent twice.
  await expect
    .poll(() =>
      asked()
        .slice(before)
        .map(({ content }) => content),
    )
    .toEqual([whole]);
});

// Each row leaves or ends the call while the last words are still unrecognised. Rows that replace
// the main window's page also call start(), since the lines after them use it.
test.each<[string, (window: Page) => unknown]>([
  ['hangs up', endCall],
  ['mutes the call', press('Mute')],
  ['locks the screen', () => app.control.power('lock-screen')],
  [
    'calls another agent',
    async (window) => {
      await press('Switch agent')(window);
      await window.getByRole('menuitemradio', { name: /^Bruno/ }).click();
    },
  ],
  [
    'switches to another organisation',
    async () => {
      const before = asked().length;
      await page.keyboard.press('Control+2');
      // The message must arrive while the other organisation is shown, not only after the person
      // has come back.
      await expect.poll(() => asked().length).toBeGreaterThan(before);
      await page.locator('.sidebar').getByText('Skip', { exact: true }).waitFor();
      await page.keyboard.press('Control+1');
      await page.locator('.sidebar').getByText('Nora', { exact: true }).waitFor();
    },
  ],
  [
    'signs out',
    async () => {
      // Inside evaluate, window is the global object of the main page, not the call window that
      // other rows receive.
      await page.evaluate(() => window.bolmBridge?.logout());
      await signIn(app);
      await start();
    },
  ],
  [
    'quits the application',
    async () => {
      await app.restart();
      await start();
    },
  ],
])('the last words are still sent when the person %s right after them', async (_, happens) => {
  const { speech } = app.service;
  const words = 'Tell Bruno to order it if not too dear';
  understand(words);
  // Recognition now lags behind the sound, so the words are still on their way when the call is
  // left.
  speech.behind = 600;
  const before = asked().length;
  const window = await call('Nora');
  await listening(window);
  await microphone.say(words);
  await happens(window);
  await expect.poll(() => asked().length).toBeGreaterThan(before);
  // Gives a second copy of the message time to arrive, which the comparison below would then find.
  await page.waitForTimeout(1000);
  // The channel is checked too: even after a switch to Bruno, the words belong to the conversation
  // with Nora in which they were spoken.
  expect(
    asked()
      .slice(before)
      .map(({ content, channel_id }) => [content, channel_id]),
  ).toEqual([[words, 'dm-mira-nora']]);
});

test.each<[string, () => unknown]>([
  ['the connection drops', () => app.service.speech.cut()],
  ['another microphone takes over', () => microphone.pull(false)],
  [
    'the connection drops and is refused for a moment',
    () => {
      const { speech } = app.service;
      // The refusal is set before the cut, so that the first attempt to reconnect already meets
      // it. It ends after 800 milliseconds.
      speech.refuse = 'busy';
      speech.cut();
      setTimeout(() => {
        speech.refuse = null;
      }, 800);
    },
  ],
])('the first word isn’t lost when %s before it is recognised', async (_, happens) => {
  const { speech } = app.service;
  const whole = 'Never send the invoice today';
  understand(...Array(10).fill(whole));
  const before = asked().length;
  const window = await call('Nora');
  await listening(window);
  // Delays recognition before the word is spoken, so that the connection is lost while "Never"
  // exists only as sound. Without that word the message would mean the opposite.
  speech.behind = 600;
  await microphone.say('Never');
  await happens();
  await expect.poll(microphone.open).toBe(1);
  await microphone.say('send the invoice today');
  await expect.poll(() => asked()[before]?.content).toBe(whole);
});

// The number delays the loading of a second sentence in milliseconds, and 0 means that there is no
// second sentence.
test.each([
  ['the agent has finished speaking', 0],
  ['the agent’s next sentence is loading', 3000],
])('"Yes" is sent as the answer to "yes or no?" when %s', async (_, delay) => {
  understand('Yes');
  const before = asked().length;
  const window = await call('Nora');
  await listening(window);
  const { state, say } = app.service;
  const { channel_id } = app.service.calls.all.at(-1)!.place;
  const [nora] = [...state.agents.values()].filter(({ name }) => name === 'Nora');
  say({
    channel: state.channels.get(channel_id)!,
    author: state.author(nora!.id),
    content: 'Shall I order the lamp now, yes or no?',
  });
  // The call is already listening before the question, so waiting for "Listening" alone would
  // succeed before the agent has said a word.
  await status(window, 'Speaking');
  await listening(window);
  if (delay) {
    // Slows down only one request for speech, so that "Yes" falls into the gap in which the next
    // sentence is known but not yet audible.
    app.service.switches.set({ rules: [{ path: '/llm/tts', delay, times: 1 }] });
    say({
      channel: state.channels.get(channel_id)!,
      author: state.author(nora!.id),
      content: 'It is the last one in the shop.',
    });
  }
  await microphone.say('Yes');
  await expect.poll(() => asked()[before]?.content).toBe('Yes');
});

/**
 * Presses Ctrl+Shift+Space as a shortcut for the whole system. The result tells whether the
 * application took the key, and a second press ends what the first one started.
 */
const pressKey = () => app.control.pressEverywhere({ key: ' ', code: 'Space', control: true, shift: true });

test('Escape cancels push-to-talk, and is left to other applications before and after it', async () => {
  const { speech } = app.service;
  const pressEscape = () => app.control.pressEverywhere({ key: 'Escape', code: 'Escape' });
  await expect(pressEscape()).resolves.toBe(false);
  const before = speech.utterances.length;
  // Polling stops at the first press that is taken, so push-to-talk isn't switched off again by
  // another press.
  await expect.poll(pressKey).toBe(true);
  await expect.poll(() => speech.utterances.length).toBeGreaterThan(before);
  // Keeps this object, because the last entry of the list could change later.
  const dropped = speech.utterances.at(-1)!;
  await expect(pressEscape()).resolves.toBe(true);
  await expect.poll(() => dropped.over).toBe('cancel');
  await expect(pressEscape()).resolves.toBe(false);
});

test('a call doesn’t hear what the person says to another agent by push-to-talk', async () => {
  // The order follows the connections: the call opens the first one, push-to-talk the second.
  understand('Please do not', 'Order two lamps');
  const { speech } = app.service;
  const window = await call('Nora');
  await listening(window);
  const callUtterance = speech.utterances.at(-1)!;
  await expect.poll(pressKey).toBe(true);
  // Speaking has to wait for the second connection, or the words could miss the push-to-talk
  // recording.
  await expect.poll(() => speech.utterances.at(-1)).not.toBe(callUtterance);
  await microphone.say('Order two lamps');
  await pressKey();
  await expect.poll(() => speech.utterances.at(-1)?.over).toBeTruthy();
  // An empty text and no end show that the call stayed connected but received none of the words
  // meant for the other agent.
  expect(callUtterance).toMatchObject({ text: '', over: null });
  // Wait until the words for the other agent are no longer in the buffer of the call's microphone.
  await page.waitForTimeout(300);
  await microphone.say('Please do not');
  await expect.poll(() => callUtterance.text).toBe('Please do not');
});

test('a call switches to another microphone, and reports when there is none', async () => {
  const window = await call('Nora');
  await listening(window);
  // After pull(false) another microphone remains for the call to switch to, while pull(true)
  // further down leaves none.
  await microphone.pull(false);
  await expect.poll(microphone.open).toBe(1);
  await listening(window);
  await microphone.pull(true);
  await window.getByText('No microphone found.').waitFor();
  await microphone.plug();
  await window.getByRole('button', { name: 'Try again' }).click();
  await listening(window);
});

test('a call reconnects by itself, and offers a retry when the connection stays down', async () => {
  const window = await call('Nora');
  await listening(window);
  // Makes the new connection slow to become ready, so that the waiting status lasts long enough to
  // be seen.
  app.service.speech.readyAfter = 1500;
  app.service.speech.cut();
  await status(window, 'Waiting for connection');
  await listening(window);
  app.service.speech.readyAfter = 0;
  app.service.switches.set({ dead: true });
  await status(window, 'No connection');
  // A call that has given up must release the microphone, even though its window stays open for
  // the retry.
  await expect.poll(microphone.open).toBe(0);
  app.service.switches.set({ dead: false });
  await window.getByRole('button', { name: 'Try again' }).click();
  await listening(window);
});

test('a call continues when switching to another agent fails, and the switch can be retried', async () => {
  const window = await call('Nora');
  await listening(window);
  const bruno = [...app.service.state.agents.values()].find(({ name }) => name === 'Bruno')!;
  // Looks for the conversation that has exactly Bruno and one other member, since Bruno may also
  // belong to larger ones.
  const dm = [...app.service.state.channels.values()].find(
    ({ kind, members }) => kind === 'dm' && members.length === 2 && members.some(({ id }) => id === bruno.id),
  )!;
  // The application is told that the conversation is gone, so it has to request it again when
  // switching. That request is the one that fails once below.
  app.service.push('channel.deleted', { id: dm.id });
  app.service.switches.set({ rules: [{ path: '/bolm/dm/*', fail: { status: 503 }, times: 1 }] });
  const choose = async () => {
    await window.getByRole('button', { name: 'Switch agent' }).click();
    await window.getByRole('menuitemradio', { name: /^Bruno/ }).click();
  };
  // Closing the menu with Escape must leave the call with Nora, who stays marked as the current
  // agent.
  await window.getByRole('button', { name: 'Switch agent' }).click();
  await window.getByRole('menuitemradio', { name: /^Nora/, checked: true }).press('Escape');
  await window.getByRole('menu').waitFor({ state: 'detached' });
  await choose();
  await window.getByText('Bruno could not be called. The call goes on here.').waitFor();
  await window.getByRole('heading', { name: 'Nora' }).waitFor();
  await choose();
  await window.getByRole('heading', { name: 'Bruno' }).waitFor();
  await listening(window);
  await expect.poll(() => app.service.calls.all.at(-1)?.place.channel_id).toBe(dm.id);
  // Exactly one open microphone shows that the call with Nora has released hers.
  await expect.poll(microphone.open).toBe(1);
});

test('a muted call hears nothing, and another device can take it over', async () => {
  const window = await call('Nora');
  await listening(window);
  await window.getByRole('button', { name: 'Mute', exact: true }).click();
  await status(window, 'You are muted');
  await expect.poll(microphone.open).toBe(0);
  const { calls } = app.service;
  // Muting closes the microphone but must not end the call on the service.
  await expect.poll(() => calls.all.at(-1)?.over).toBe(null);
  calls.takeOver(calls.all.at(-1)!.userId);
  await page.getByText('The call was taken over on another device.').waitFor();
  await expect.poll(callWindow).toBeUndefined();
  // The call continues on the other device, so this application must not ask the service to delete
  // it when its own window closes.
  expect(app.service.requests.filter(({ method }) => method === 'DELETE').at(-1)?.path).not.toContain(
    calls.all.at(-1)!.id,
  );
});

test('a call ends a dictation, and locking the screen ends the call', async () => {
  await page.locator('.sidebar').getByText('Nora', { exact: true }).first().click();
  app.service.speech.script = [sentence];
  await page.getByRole('button', { name: 'Dictate', exact: true }).click();
  await microphone.say(sentence);
  const field = page.locator('.chat .composer textarea');
  await expect.poll(() => field.inputValue()).toBe(sentence);
  await listening(await call('Nora'));
  // One open microphone, not two: the dictation has released its own for the call.
  await expect.poll(microphone.open).toBe(1);
  // Ending the dictation must not remove the text that it has already written into the message
  // field.
  await expect.poll(() => field.inputValue()).toBe(sentence);
  await app.control.power('lock-screen');
  await expect.poll(callWindow).toBeUndefined();
});

test('a call ends when the main window reloads or the call window closes, and the next call works', async () => {
  await call('Nora');
  await page.reload();
  await expect.poll(callWindow).toBeUndefined();
  // The reload has discarded the page's simulated microphone, so it must be plugged in again
  // before the next call.
  await start();
  await listening(await call('Nora'));
  // Closes the window from outside, without the button, and the service must still learn that the
  // call has ended.
  await app.control.closeWindow((await callWindow())!.id);
  await expect.poll(() => app.service.calls.all.at(-1)?.over).toBe('ended');
});
