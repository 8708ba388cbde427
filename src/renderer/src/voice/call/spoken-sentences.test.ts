// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { translate } from '@/lib/texts/translate';
import { setApi } from '@/store/state';
import type { VoiceLanguage } from '../voice-languages';
import { CallWorld, FAN, written } from './testing/call-world';

// The factories passed to vi.mock replace these modules before the imports above are evaluated.
// Here the call's own sounds become empty functions, and their level is a constant 0.
vi.mock('bolm-ui/voice/call-sounds', () => ({
  playSound: () => {},
  uiSoundLevel: () => 0,
  startThinkingLoop: () => {},
  stopThinkingLoop: () => {},
}));
/**
 * Vitest moves vi.mock calls above the imports, so the array that the toast mock writes to is
 * created with vi.hoisted, which is moved up as well. An ordinary constant would not yet be
 * initialised if a toast were shown while the modules load.
 */
const toasts = vi.hoisted(() => [] as { title: string }[]);
vi.mock('bolm-ui/toast', () => ({ showToast: (toast: { title: string }) => toasts.push(toast) }));
vi.mock('../dictation-block', () => ({ mayUseMicrophone: async () => true }));
// Keeps the module's other exports and replaces only startPcmCapture. The empty mock gets its
// behaviour in call(), because each call needs the microphone of its own world.
vi.mock('@/lib/audio/pcm-capture', async (actual) => ({
  ...(await actual<object>()),
  startPcmCapture: vi.fn(),
}));

// Fake timers also replace Date, so Date.now() moves only as the tests advance the clock, and
// times computed from it are exact. The toast array is emptied in place because the mock holds a
// reference to this very array.
beforeEach(() => {
  vi.useFakeTimers();
  toasts.length = 0;
});
// Many tests leave their call running. Going back to real timers discards what such a call has
// still scheduled, and the stubbed globals and the store's API are reset so that the next test
// doesn't inherit them.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setApi(undefined);
});

/**
 * Advances the fake clock. The async variant also lets pending promises settle between timers,
 * without which code that awaits something between two timers would get stuck. With 0 ms, it runs
 * only what is due now.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/** Starts a call, and waits until the greeting is over. */
async function call(language?: VoiceLanguage): Promise<CallWorld> {
  const world = new CallWorld(language);
  // Has to happen before the engine starts, so that the call opens this world's microphone and not
  // that of the previous one. The cast only silences the type check.
  vi.mocked(startPcmCapture).mockImplementation(world.capture as never);
  world.engine.start();
  await pass(4000);
  return world;
}

/**
 * Takes the whole world, like mute, so that both can be passed directly as an `after` step or as
 * the action of a test.
 */
const hangUp = ({ engine }: CallWorld) => engine.end();
const mute = ({ engine }: CallWorld) => engine.toggleMute();
const NOT = 'the red crane does not arrive on friday';
const LONG =
  'tell bruno that the blue lamp and the small ladder should not go to hamburg before the end of next week please';

/**
 * One way of speaking during a call. `before` is awaited before the time of the first word is
 * taken. `after` runs from a timer 20 ms after the last word, and its result is not awaited.
 */
interface Speech {
  /** The sentences, each with the pause before it in ms. */
  say: [pause: number, words: string][];
  language?: VoiceLanguage;
  before?: (world: CallWorld) => Promise<unknown>;
  /** Called right after the last word. */
  after?: (world: CallWorld) => void;
}

/**
 * The order matters: the position of an entry helps to choose the moment at which an event strikes
 * it, so inserting one shifts the moments of those that follow. The names matter too, since 'two
 * sentences' is looked up when messages are counted.
 */
const people: Record<string, Speech> = {
  'a sentence': { say: [[0, NOT]] },
  'one word': { say: [[0, 'yes']] },
  'a sentence with a pause': {
    say: [
      [0, 'please do not'],
      [500, 'send the invoice'],
    ],
  },
  'two sentences': {
    say: [
      [0, 'order three lamps'],
      [1600, 'never send the invoice'],
    ],
  },
  'a long sentence': { say: [[0, LONG]] },
  'a long number': { say: [[0, 'my number is 0 1 7 6 1 2 3 4 5 6 7 8 9']] },
  'a sentence in French': { language: 'fr', say: [[0, 'la grue ne vient pas vendredi']] },
  'a sentence before hanging up': { say: [[0, NOT]], after: hangUp },
  'a sentence before muting': { say: [[0, NOT]], after: mute },
  'a sentence after unmuting': {
    say: [[0, 'never send the invoice']],
    // Muting is a toggle, so the second call turns the microphone on again after 2 s. The words
    // begin 150 ms later, which leaves the reopened microphone little time.
    async before(world) {
      mute(world);
      await pass(2000);
      mute(world);
      await pass(150);
    },
  },
  'an answer to an agent': {
    say: [[0, 'no take the large one']],
    // The question gets a lead of 1700 ms before the person replies.
    async before(world) {
      world.answer('Shall I take the small one?');
      await pass(1700);
    },
  },
  'a time that is corrected': {
    language: 'de',
    say: [
      [0, 'komm um 9 uhr 30'],
      [800, 'nein um 10'],
    ],
  },
};

/**
 * Schedules an action on the fake clock and returns at once. It must be called before the pass()
 * that is to reach it. A promise returned by the action is not awaited, so a long outage doesn't
 * hold up the test.
 */
const later = (ms: number, act: () => unknown) => void setTimeout(act, ms);

/**
 * Disturbances that are combined with each entry of `people`. As there, the position helps to
 * choose the moment. The name is also read by the test: one that contains 'mute' allows more
 * messages.
 */
const events: [string, (world: CallWorld) => unknown][] = [
  ['the connection breaks', (world) => world.breakLines()],
  ['connections are refused for 5 s', (world) => world.lose('refusing', 5000)],
  ['the network is down for 1 s', (world) => world.lose('away', 1000)],
  ['the network is down for 5 s', (world) => world.lose('away', 5000)],
  ['the network is down for 20 s', (world) => world.lose('away', 20_000)],
  ['nothing gets a response for 5 s', (world) => world.lose('swallowing', 5000)],
  ['the connection stops responding', (world) => world.silenceLines()],
  [
    'the service ends its transcripts in each pause',
    (world) => {
      // Shorter than the pauses of 500, 800 and 1600 ms in `people`, so a transcript can end in
      // the middle of what the person is saying.
      world.endsAfter = 350;
    },
  ],
  [
    'the connection breaks, and the service ends its transcripts in each pause',
    (world) => {
      world.endsAfter = 350;
      world.breakLines();
    },
  ],
  ['the microphone is unplugged and another one takes over', (world) => world.pull()],
  [
    'there is no microphone for 3 s',
    (world) => {
      // With a single microphone left, pulling it leaves none. After 3 s there is one again, and
      // the call is told to retry.
      world.microphones = 1;
      world.pull();
      later(3000, () => {
        world.microphones = 1;
        world.engine.retry();
      });
    },
  ],
  [
    'the person mutes the microphone for a moment',
    (world) => {
      // Toggles twice, 300 ms apart. Words can fall into this gap, which is why the result is
      // compared with what the microphone has heard and not with what was said.
      mute(world);
      later(300, () => mute(world));
    },
  ],
  [
    'the network is down for 12 s, and the person hangs up in the meantime',
    (world) => {
      // The person leaves 2.5 s into the outage, so the network is away for another 9.5 s after
      // that. The words have to outlast the end of the call.
      void world.lose('away', 12_000);
      later(2500, () => hangUp(world));
    },
  ],
  [
    'the network is down for 3 s, and the microphone changes too',
    (world) => {
      void world.lose('away', 3000);
      later(300, () => world.pull());
    },
  ],
  // Not immediately, because the call only receives the sound of a word once its chunk is full.
  ['an agent answers', (world) => later(100, () => world.answer('Okay.'))],
  ['there is a loud noise', (world) => world.noises.push({ from: Date.now(), to: Date.now() + 20_000 })],
  [
    'a fan runs',
    (world) => world.noises.push({ from: Date.now(), to: Number.POSITIVE_INFINITY, sample: FAN }),
  ],
];

/** When an event happens, as fractions of the time for which the person speaks. The last one is right after it. */
const moments = [0.05, 0.3, 0.62, 0.95, 1.1];

// Runs each event against the 12 ways of speaking, with a new call for each pair. Failures are
// collected and compared at the end, so one run shows every pair that fails and not just the
// first.
test.each(events)('all words that the microphone has heard are sent when %s', async (event, happens) => {
  const wrong: string[] = [];
  for (const [i, [name, speech]] of Object.entries(people).entries()) {
    // The sum of both positions walks through the moments. For the fourth event and 'one word', it
    // is 3 + 1 = 4, which gives 1.1, shortly after the last word. As there are 12 ways of speaking
    // and 5 moments, each event meets every moment. Even sums turn on repeated transcripts.
    const at = i + events.findIndex(([one]) => one === event);
    const moment = moments[at % moments.length]!;
    const world = await call(speech.language);
    world.repeats = at % 2 === 0;
    await speech.before?.(world);
    const start = Date.now();
    let end = start;
    // say() takes the time at which the words begin and returns the time at which they end, so the
    // pauses add up. In 'a sentence with a pause', the second part begins 500 ms after the end of
    // the first.
    for (const [pause, words] of speech.say) end = world.say(words, end + pause);
    // The timers are set before the clock moves on. If the speech lasts 3000 ms, the moment 0.3
    // strikes at 900 ms and 1.1 at 3300 ms, when the person is already silent.
    later((end - start) * moment, () => happens(world));
    if (speech.after) later(end - start + 20, () => speech.after?.(world));
    await pass(end - start + 500);
    const heard = world.heard();
    // Looks every 500 ms whether everything has arrived, for up to 70 s after the last word. The 3
    // s that follow would reveal a word that is sent a second time.
    while (written(world.sent) !== heard && Date.now() < end + 70_000) await pass(500);
    await pass(3000);
    // Two sentences, or a speech interrupted by muting, may be split into as many as 3 messages.
    // Anything else has to arrive as one, even if the connection was replaced in between.
    const messages = name === 'two sentences' || event.includes('mute') ? 3 : 1;
    if (written(world.sent) !== heard || world.sent.length > messages || world.shrank)
      wrong.push(`${name}, at ${moment}: ${JSON.stringify(world.sent)} of "${heard}"`);
    // Ends this call and gives it a second to wind down before the next world takes over the
    // mocked microphone.
    world.engine.end();
    await pass(1000);
  }
  expect(wrong).toEqual([]);
});

// The network is away from 1 s to 21 s. While the person is speaking, the call only shows a weak
// connection. The fault, its sound and the closing of the microphone have to wait until 1.2 s
// after the last word at the latest. The sentence must still arrive in one piece.
test('during a long disconnect, the person can finish their sentence before the call reports it', async () => {
  const world = await call();
  const start = Date.now();
  const end = world.say(LONG);
  later(1000, () => world.lose('away', 20_000));
  await pass(end - start);
  expect(world.engine.view()).toMatchObject({ fault: null, weak: true });
  await pass(1200);
  expect(world.engine.view().fault).toBe('connect');
  expect([world.sounds.at(-1), world.openMicrophones()]).toEqual(['mute', 0]);
  await pass(20_000);
  expect(world.sent).toEqual([LONG]);
});

// Counterpart to the previous test: waiting for a pause must have a limit. The fault has to be
// there 31 s after the network went away, and the outage of 200 s outlasts the test.
test('a long disconnect is reported even if the person speaks without a pause', async () => {
  const world = await call();
  world.say(Array(200).fill('and').join(' '));
  await pass(1000);
  void world.lose('away', 200_000);
  await pass(31_000);
  expect(world.engine.view().fault).toBe('connect');
});

test('a service that stops recognising words is reported soon', async () => {
  const world = await call();
  void world.lose('deaf', 200_000);
  world.say(NOT);
  await pass(15_000);
  expect([world.engine.view().fault, world.sounds.at(-1)]).toEqual(['connect', 'mute']);
});

// The network goes away 1.2 s into the sentence and doesn't return within the 80 s. The words
// recognised so far would read 'please do' or similar, so nothing may be sent. The request to
// repeat appears in the call's view, or as a toast once the call is gone.
test.each([false, true])(
  'half a sentence is not sent, and the person is asked to repeat it; hung up: %s',
  async (leaves) => {
    const world = await call();
    world.say('please do not send the invoice');
    await pass(1200);
    void world.lose('away', 200_000);
    if (leaves) later(3000, () => hangUp(world));
    await pass(80_000);
    expect(world.sent).toEqual([]);
    expect(leaves ? toasts.at(-1)?.title : world.engine.view().notice).toBe(
      translate('voiceChat.sendFailed'),
    );
  },
);

// The answer comes 100 ms after 'yes' begins. At 1.3 s the call is still listening, and at 1.7 s
// the word is sent and the agent speaks. In the second half, the noise lasts 9 s, but the agent
// must begin between 1 s and 1.6 s after its answer arrived.
test('an agent waits until the person has finished, but noise delays it only for a moment', async () => {
  const world = await call();
  world.say('yes');
  await pass(100);
  world.answer('I have found the lamp.');
  await pass(1200);
  expect([world.sent, world.engine.view().phase]).toEqual([[], 'hearing']);
  await pass(400);
  expect([world.sent, world.engine.view().phase]).toEqual([['yes'], 'speaking']);
  await pass(5000);
  world.noises.push({ from: Date.now(), to: Date.now() + 9000 });
  await pass(200);
  world.answer('It is blue.');
  await pass(1000);
  expect(world.engine.view().phase).not.toBe('speaking');
  await pass(600);
  expect(world.engine.view().phase).toBe('speaking');
});

test('a second word is sent too when an agent answers the first one at that moment', async () => {
  const world = await call();
  // The inner call is evaluated first, so 'yes' is spoken now and 'wait' 1100 ms after its end.
  world.say('wait', world.say('yes') + 1100);
  await pass(1600);
  world.answer('I have found the lamp.');
  await pass(6000);
  expect(world.sent).toEqual(['yes', 'wait']);
});

// In each row, the new microphone is open before the second half begins: 450 + 9000 = 9450 ms, for
// example, is less than the pause of 11,000 ms. The gap without a microphone must not be taken for
// the end of the sentence.
test.each([
  [20, 1500, 2300],
  [450, 1500, 2300],
  [450, 9000, 11_000],
])(
  'a sentence is sent whole if the microphone changes %i ms after a word and needs %i ms to open',
  async (ms, opensAfter, pause) => {
    const world = await call();
    world.microphoneOpensAfter = opensAfter;
    const end = world.say('please do not');
    later(end - Date.now() + ms, () => world.pull());
    world.say('send the invoice', end + pause);
    await pass(pause + 11_700);
    expect(world.sent).toEqual(['please do not send the invoice']);
  },
);

test.each([true, false])(
  'a sentence with short pauses is sent whole although its words are recognised late; repeated transcripts: %s',
  async (repeats) => {
    for (const pause of [550, 600, 650, 700, 750, 800]) {
      const world = await call();
      world.repeats = repeats;
      // Reads from the inside out: 'please do not', the varying pause, 'send', 350 ms, then 'the
      // invoice'.
      world.say('the invoice', world.say('send', world.say('please do not') + pause) + 350);
      await pass(8000);
      expect(world.sent).toEqual(['please do not send the invoice']);
      world.engine.end();
    }
  },
);

test('a second word is recognised even if the call begins to play a sound in the middle of it', async () => {
  // Steps of 20 ms shift the second word against the sound, so that the sound meets it at
  // different points.
  for (const pause of [980, 1000, 1020, 1040]) {
    const world = await call();
    world.say('no', world.say('yes') + pause);
    await pass(6000);
    expect(world.sent).toEqual(['yes', 'no']);
    world.engine.end();
  }
});

// The transcript ends 200 ms or 100 ms before the second part begins. 'nine' ends one part and
// starts the next, so a repeated word at the seam must not be dropped as a duplicate. Joining the
// messages leaves open whether they are sent as one or two.
test.each([
  ['yes', 'no', 800, 1000],
  ['four nine', 'nine two six', 800, 1000],
  ['four nine', 'nine two six', 250, 350],
])(
  'after %j, %j is sent too when the service has just ended its transcript, %i ms into a pause of %i ms',
  async (first, second, endsAfter, pause) => {
    for (const ms of [100, 200, 350, 450]) {
      const world = await call();
      world.endsAfter = endsAfter;
      await pass(2000 + ms);
      world.say(second, world.say(first) + pause);
      await pass(6000);
      expect(world.sent.join(' ')).toBe(`${first} ${second}`);
      world.engine.end();
    }
  },
);

test.each([
  [300, 400, false],
  [50, 400, false],
  [300, 500, true],
])(
  'each word is sent once by a service, %i ms behind, that ends in a pause of %i ms after a longer one; breath: %s',
  async (wordsAfter, pause, breathes) => {
    const world = Object.assign(await call(), { wordsAfter });
    const end = world.say('tomorrow', world.say('tell bruno') + 700);
    // Switches to the short limit only at the end of 'tomorrow'. Set earlier, it would also end
    // the transcript in the first pause of 700 ms.
    later(end - Date.now(), () => {
      world.endsAfter = 250;
    });
    // The breath lasts from 150 to 250 ms after the word, so it lies inside the pause of 500 ms.
    if (breathes) world.noises.push({ from: end + 150, to: end + 250, sample: 2 * FAN });
    world.say('not today', end + pause);
    await pass(8000);
    expect(world.sent.join(' ')).toBe('tell bruno tomorrow not today');
  },
);

test('no word is lost when the connection stops responding during the first one', async () => {
  const world = await call();
  later(300, () => world.silenceLines());
  world.say('thanks', world.say('never order the blue lamp before friday') + 1900);
  await pass(20_000);
  expect(world.sent).toEqual(['never order the blue lamp before friday thanks']);
});

test('no word is cut in two when the connection has stopped responding before it', async () => {
  const world = await call();
  const begun = 'tell bruno that the small ladder goes to hamburg next week';
  later(3360, () => world.silenceLines());
  world.say('please do not', world.say(begun) + 1735);
  await pass(20_000);
  expect(world.sent.join(' ')).toBe(`${begun} please do not`);
});

test('a call continues after a few seconds in which nothing got a response', async () => {
  const world = await call();
  later(580, () => world.lose('swallowing', 3000));
  world.say('yes');
  await pass(20_000);
  expect([world.sent, world.engine.view().fault]).toEqual([['yes'], null]);
});

test.each([
  ['hangs up', hangUp],
  ['mutes the microphone', mute],
])(
  'the last word is sent when the person %s right after it and the service has just ended its transcript',
  async (_, leave) => {
    for (const ms of [0, 130, 260, 390, 520]) {
      const world = await call();
      world.endsAfter = 500;
      await pass(1000 + ms);
      // The service ends its transcript 500 ms into the pause of 700 ms, so 'no' belongs to a new
      // one. The person leaves 50 ms after that word.
      await pass(world.say('no', world.say('yes') + 700) - Date.now() + 50);
      leave(world);
      await pass(8000);
      expect(world.sent.join(' ')).toBe('yes no');
      world.engine.end();
    }
  },
);

// Both words of 'the lamp' occur in the agent's sentence. The reply contains 'the' as well, and
// there it must stay, so removing each word that the agent has said would be wrong.
test("an answer is sent from its first word on, without the agent's words that the microphone heard", async () => {
  const world = await call();
  world.answer('I have found the lamp.');
  world.say('the lamp', Date.now() + 200);
  await pass(2000);
  world.say('no take the large one');
  await pass(5000);
  expect(world.sent).toEqual(['no take the large one']);
});

test.each<[string, number, (world: CallWorld) => unknown]>([
  ['the person mutes the microphone right after it', 200, mute],
  ['the service ends its transcript after it', 1300, (world) => Object.assign(world, { endsAfter: 350 })],
])("an agent's word that the microphone heard is not sent when %s", async (_, ms, happens) => {
  const world = await call();
  world.answer('I have found the lamp.');
  later(world.say('lamp', Date.now() + ms) - Date.now() + 50, () => happens(world));
  await pass(8000);
  // Checking heard() as well proves that the microphone did pick up the word. Without it, the test
  // would also pass if nothing had been heard.
  expect([world.heard(), world.sent]).toEqual(['lamp', []]);
});

test('sentences are sent even if the service is very slow with the last words', async () => {
  const world = await call();
  // The last words take 20 s, but each sentence is checked 15 s after it begins. The call
  // therefore can't simply wait for them.
  world.lastWordsAfter = 20_000;
  for (const words of [NOT, 'no', 'never send the invoice']) {
    world.say(words);
    await pass(15_000);
    expect([world.sent.at(-1), world.engine.view().fault]).toEqual([words, null]);
  }
});

test.each([350, 2000])(
  'a service that ends its transcript after %i ms of silence is not taken for a lost connection',
  async (ms) => {
    const world = await call();
    let wasWeak = false;
    world.engine.subscribe(() => {
      // Remembers whether the connection was shown as weak at any change. A look at the end would
      // miss a warning that has already disappeared.
      wasWeak ||= world.engine.view().weak;
    });
    world.endsAfter = ms;
    await pass(20_000);
    world.say(NOT);
    await pass(8000);
    expect([world.sent, world.engine.view().fault, wasWeak]).toEqual([[NOT], null, false]);
  },
);

test('a long speech is recognised completely after a disconnect, even by a slow service', async () => {
  const world = await call();
  const speech = Array(12).fill(LONG).join(' ');
  world.speed = 1.3;
  await pass(world.say(speech) - Date.now() + 50);
  world.breakLines();
  hangUp(world);
  await pass(100_000);
  expect(world.sent).toEqual([speech]);
});

test('no word is lost when a quick service is slow to catch up after a disconnect', async () => {
  // The limit of 762 ms lies between the two pauses: the transcript survives the one of 460 ms,
  // but ends in the one of 1098 ms.
  const world = Object.assign(await call(), { wordsAfter: 82, endsAfter: 762, speed: 1.5, repeats: false });
  later(1988, () => world.lose('away', 1546));
  const end = world.say('the blue lamp', world.say('tell bruno that tomorrow', Date.now() + 1054) + 460);
  world.say('goes away', end + 1098);
  await pass(20_000);
  expect(world.sent.join(' ')).toBe('tell bruno that tomorrow the blue lamp goes away');
});

test('no word is lost when the connection comes back only for a moment', async () => {
  const world = await call();
  void world.lose('away', 9000);
  world.say(LONG);
  // The network is back after 9 s, so the connection has at most 800 ms before it breaks again.
  // What was sent in that time must neither be lost nor appear twice.
  await pass(9800);
  world.breakLines();
  await pass(20_000);
  expect(world.sent).toEqual([LONG]);
});

test.each([true, false])(
  'music does not delay a sentence or look like a lost connection; repeated transcripts: %s',
  async (repeats) => {
    const world = await call();
    world.repeats = repeats;
    let wasWeak = false;
    world.engine.subscribe(() => {
      wasWeak ||= world.engine.view().weak;
    });
    world.noises.push({ from: Date.now(), to: Date.now() + 60_000 });
    world.answer('I have found the lamp.');
    world.say('lamp', Date.now() + 200);
    await pass(12_000);
    expect(world.sent).toEqual([]);
    for (const words of [NOT, 'yes']) {
      await pass(world.say(words) - Date.now() + 5500);
      expect(world.sent.at(-1)).toBe(words);
    }
    expect(wasWeak).toBe(false);
  },
);

test.each([true, false])(
  'the connection is no longer shown as weak once the service recognises sound again; repeated transcripts: %s',
  async (repeats) => {
    const world = await call();
    world.repeats = repeats;
    void world.lose('deaf', 6000);
    world.noises.push({ from: Date.now(), to: Date.now() + 5500 });
    // At 5.5 s the service is still deaf for another half a second. At 11.5 s it has long
    // recovered, and the warning must be gone without a fault having taken its place.
    await pass(5500);
    expect(world.engine.view().weak).toBe(true);
    await pass(6000);
    expect(world.engine.view()).toMatchObject({ weak: false, fault: null });
  },
);

test('a sentence after minutes of music is sent soon, even over a new connection', async () => {
  const world = await call();
  world.noises.push({ from: Date.now(), to: Date.now() + 120_000 });
  await pass(120_000);
  await pass(world.say(NOT) - Date.now() + 30);
  world.breakLines();
  await pass(5000);
  expect(world.sent).toEqual([NOT]);
});

test('a sentence is sent even if the next connection recognises nothing for a moment', async () => {
  const world = await call();
  await pass(world.say(NOT) - Date.now() + 500);
  // The service goes deaf before the lines break, so that the connection that replaces them is
  // affected too.
  void world.lose('deaf', 2000);
  world.breakLines();
  await pass(15_000);
  expect(world.sent).toEqual([NOT]);
});

test.each<[string, string, Partial<CallWorld>]>([
  ['keeps doubling the last word and correcting that', NOT, { wavers: true }],
  ['ends its transcripts in short pauses', 'never send the invoice', { endsAfter: 300 }],
  ['writes all digits as one word', 'my code is 4 7 1 1', { repeats: false }],
])('a sentence is not delayed by a service that %s', async (_, words, service) => {
  const world = Object.assign(await call(), service);
  await pass(world.say(words) - Date.now() + 1500);
  // Both sides are compared in a normalised form, because a service that joins digits may write
  // '4711' for '4 7 1 1'.
  expect(written(world.sent)).toBe(world.heard());
});

test.each([true, false])(
  'beside a fan, each word is sent once although the service ends its transcripts in pauses; also empty ones: %s',
  async (endsEmpty) => {
    // The transcript ends 100 or 200 ms before the pause is over, yet both parts must form one
    // message. The last 'yes', spoken much later, is a genuine repetition and has to be sent
    // again.
    for (const [endsAfter, pause, sample] of [
      [500, 600, FAN],
      [700, 800, FAN],
      [1000, 1200, FAN],
      [500, 600, 2 * FAN],
    ] as const) {
      const world = Object.assign(await call(), { endsAfter, endsEmpty, repeats: false });
      world.noises.push({ from: Date.now(), to: Number.POSITIVE_INFINITY, sample });
      await pass(3000);
      world.say('but do not send it', world.say('yes') + pause);
      await pass(12_000);
      world.say('yes');
      await pass(9000);
      expect(world.sent).toEqual(['yes but do not send it', 'yes']);
      world.engine.end();
    }
  },
);

test("an agent's words are not sent with an answer, even if their transcript is corrected later", async () => {
  // Moves the agent's words through the first 800 ms of its answer in steps of 50 ms, since the
  // outcome could depend on how they meet the transcript.
  for (let at = 0; at < 850; at += 50) {
    const world = await call();
    world.answer('I have found the lamp.');
    world.say('the lamp', Date.now() + at);
    await pass(2600);
    world.say('no take the large one');
    await pass(5000);
    expect(world.sent).toEqual(['no take the large one']);
    world.engine.end();
  }
});
