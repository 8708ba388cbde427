// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { TimeoutOptions } from '@/lib/api/timeout';
import { emitPageEvent } from '@/lib/page-events';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { getApi, INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { type CallTarget, leaveCall } from '../call-target';
import { CallEngine } from './call-engine';
import { CallError, type ListeningOptions } from './call-listening';

// Vitest moves this above the imports, so the modules that play sounds get these silent functions
// when they load.
vi.mock('bolm-ui/voice/call-sounds', () => ({
  playSound: () => {},
  uiSoundLevel: () => 0,
  startThinkingLoop: () => {},
  stopThinkingLoop: () => {},
}));

/**
 * Uses the id as slug and voice too. The cast is needed because only some of the fields are set.
 */
const agent = (id: string, name: string) =>
  ({ id, name, slug: id, is_active: true, status: { state: 'idle' }, voice_effective: id }) as Agent;

/** The messages that the call has sent. */
let sent: { text: string; meta: unknown }[];
/** The texts whose sound was requested from the speech service. */
let spoken: string[];
/** Ends the sentence that is playing. */
let endSentence: () => void;
/**
 * Number of open microphones. It rises once `listen` has opened one and falls in `stop`.
 * `afterEach` expects 0, so a test fails if its call leaves one open.
 */
let open: number;
/**
 * The options that the engine passed to `listen` last. Tests call `onSound` and `onLost` on them
 * in place of a device.
 */
let microphone: ListeningOptions;
/** Awaited before the microphone opens. */
let listening: () => Promise<void>;
/**
 * If false, `send` resolves to null instead of a message, which the engine must treat as a
 * failure.
 */
let sends: boolean;
/** Returns the service's final transcript once the person has finished. */
let whole: () => Promise<string>;
/**
 * The connection that was created last. A test that expects a replacement has to keep the earlier
 * one for comparison.
 */
let line: Line;
/**
 * Makes a connection close instead of opening. It is read in a microtask after construction, so
 * set it before the engine connects.
 */
let refuses: boolean;

/** A fake connection to the service's speech recognition, which opens immediately. */
class Line {
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: (() => void) | null = null;
  /**
   * Opening waits for a microtask, because the engine can assign its handlers only after the
   * constructor has returned.
   */
  constructor() {
    line = this;
    queueMicrotask(() => (refuses ? this.onclose?.() : this.onopen?.()));
  }
  say = (message: object) => this.onmessage?.({ data: JSON.stringify(message) });
  /**
   * Answers only the text messages: `start` gets `ready` at once, while `end` gets its final
   * transcript when `whole` resolves, so a test can delay it. Sound is binary and is dropped.
   */
  send = (data: string | Uint8Array) => {
    if (typeof data !== 'string') return;
    const { type } = JSON.parse(data);
    if (type === 'start') this.say({ type: 'ready' });
    if (type === 'end') void whole().then((text) => this.say({ type: 'final', text }));
  };
  /**
   * Doesn't call `onclose`, unlike a browser's socket. Tests call that themselves to lose the
   * connection.
   */
  close() {}
}

/** Returns a chunk of recorded sound in which only the first `samples` samples are loud. */
const loud = (sample: number, samples = 2048) =>
  new Uint8Array(new Int16Array(2048).fill(sample, 0, samples).buffer);
const silence = () => microphone.onSound(loud(0));
const sound = () => microphone.onSound(loud(600));

/** Sends a chunk of silence, after which the service returns this transcript of what was said so far. */
function hear(text: string): void {
  silence();
  line.say({ type: 'partial', text });
}
let call: CallEngine;
const hold = vi.fn();

function start(target: CallTarget = { kind: 'dm', channelId: 'c', agentId: 'ada' }): CallEngine {
  call = new CallEngine(target, 'en', {
    listen: async (options) => {
      microphone = options;
      // A test can hold this promise back or reject it. The microphone counts as open only
      // afterwards.
      await listening();
      open += 1;
      // 2048 samples every 128 ms are 16 per millisecond, so the silence fills the time without
      // gaps, as a real recording would.
      const hears = setInterval(silence, 128);
      // Lowers the count synchronously, so a test can check it directly after `toggleMute` or
      // `end`. If the interval weren't cleared, sound would go on arriving from a closed
      // microphone.
      const stop = async () => {
        open -= 1;
        clearInterval(hears);
      };
      return { level: () => 0, stop };
    },
    send: async (channelId, text, _root, _temp, _files, meta, orgId) => {
      // One test switches the store to `elsewhere` while the last words are pending. They must
      // still go to the organisation in which the call began.
      expect(orgId).toBe('here');
      sent.push({ text, meta });
      // Ids count up from `mine-1`. The last test lists that id among the server's messages, as
      // the question before the late answer.
      return sends ? ({ id: `mine-${sent.length}`, channel_id: channelId } as Message) : null;
    },
    sound: () => {},
    player: {
      // Resolves at once but keeps `onEnd`, so the sentence goes on playing until a test calls
      // `endSentence`.
      async play(_bytes, _current, onEnd) {
        endSentence = onEnd;
      },
      stop: () => {},
      close: () => {},
      hold,
      loudness: () => 0,
      level: () => 0,
    },
  });
  call.start();
  return call;
}

/**
 * Moves the fake time forward and lets promises settle. Without an argument it runs only what is
 * due now.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/**
 * Ends one sentence after another until the agent is silent. The `pass` in between lets the next
 * sentence begin and set its own `endSentence`.
 */
async function finishSpeech(): Promise<void> {
  while (call.view().phase === 'speaking') {
    endSentence();
    await pass();
  }
}

/** Starts a call, and waits until the greeting and its echo are over. */
async function greeted(target?: CallTarget): Promise<void> {
  start(target);
  await pass();
  await finishSpeech();
  // In the echo test below, words of an answer are still ignored after 1000 ms but sent after 3000
  // ms, so this is long enough.
  await pass(3000);
  spoken.length = 0;
}

async function say(text: string): Promise<void> {
  hear(text);
  // Long enough for the pause that ends a sentence, so the sentence is over when this returns. It
  // is sent by then if its final transcript has arrived.
  await pass(900);
}

/**
 * Emits a finished message of an agent. The run id links it to the steps of the same run: `r1`
 * continues the current answer, and a test passes `r2` for a new one.
 */
const answer = (content: string, runId = 'r1', id = `m-${content}`) =>
  emitPageEvent('bolm-message', {
    id,
    channel_id: 'c',
    author: { type: 'agent', id: 'ada' },
    content,
    created_at: '',
    meta: { run_id: runId },
  });

/**
 * Emits a step of a run that is still going on. A `text` step carries a piece of the answer before
 * its message is posted.
 */
const step = (kind: string, text = '', runId = 'r1', agentId = 'ada') =>
  emitPageEvent('bolm-agent-step', {
    run_id: runId,
    seq: 1,
    at: '',
    agent_id: agentId,
    channel_id: 'c',
    thread_root_id: null,
    kind,
    text,
  });

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  spoken = [];
  open = 0;
  sends = true;
  refuses = false;
  whole = async () => '';
  listening = async () => {};
  setState({
    ...INITIAL_APP_STATE,
    loading: false,
    contextOrgId: 'here',
    agents: [agent('ada', 'Ada'), agent('bob', 'Bob')],
    channels: [
      {
        id: 'c',
        kind: 'dm',
        name: 'c',
        topic: null,
        unread_count: 0,
        members: ['ada', 'bob'].map((id) => ({ type: 'agent', id })),
      },
    ],
  });
  const speak = async (text: string) => {
    spoken.push(text);
    return new ArrayBuffer(0);
  };
  setApi({ speak, apiBase: '' } as unknown as ApiClient);
  vi.stubGlobal('WebSocket', Line);
});
afterEach(async () => {
  // The test for hanging up has already ended its call, so `end` must tolerate a second call.
  call.end();
  expect(open).toBe(0);
  // The call's last words may still arrive after its end.
  await pass(5000);
  // The API and the fake timers are only removed now, because work that the call still had pending
  // has used them until here.
  setApi(undefined);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the first sentence of an answer is read aloud before the rest is written, and not repeated', async () => {
  await greeted();
  await say('How far are you?');
  expect(sent).toEqual([{ text: 'How far are you?', meta: { via: 'voice' } }]);
  // This step contains a complete sentence, which can be read at once. The `Two` of the next step
  // only begins one, so it has to wait. The tag in angle brackets is neither spoken nor shown.
  step('text', '<müde> I have just looked into it. ');
  step('text', 'Two');
  await pass();
  expect([call.view().phase, call.view().said]).toEqual(['speaking', 'I have just looked into it.']);
  answer('<müde> I have just looked into it. Two pages are left.');
  await pass();
  await finishSpeech();
  expect(spoken).toEqual(['I have just looked into it.', 'Two pages are left.']);
  expect(call.view()).toMatchObject({ phase: 'listening', transcript: { length: 3 } });
});

test('words that are recognised late are sent with their own sentence, and in order', async () => {
  await greeted();
  // Collects one resolver per finished sentence, so the test can deliver the final transcripts in
  // an order of its choice.
  const late: ((text: string) => void)[] = [];
  whole = () => new Promise((resolve) => late.push(resolve));
  await say('Can you check the lamp');
  expect(sent).toEqual([]);
  late[0]!('Can you check the lamp for me please?');
  await pass();
  expect(sent.map(({ text }) => text)).toEqual(['Can you check the lamp for me please?']);
  expect(call.view().phase).toBe('working');
  // Sentences that follow quickly are all sent, in the order in which they were said.
  await say('And the large one');
  await say('And the blue one');
  // The third sentence is understood before the second. It is held back, so the count stays at 1
  // until `late[1]` resolves, and then both are sent in order.
  late[2]!('And the blue one too');
  await pass();
  expect(sent).toHaveLength(1);
  late[1]!('And the large one if it fits');
  await pass();
  expect(sent.slice(1).map(({ text }) => text)).toEqual([
    'And the large one if it fits',
    'And the blue one too',
  ]);
});

// Each row has the words recognised before hanging up, the final transcript (null if it comes too
// late) and the messages that must be sent.
test.each<[string, string, string | null, string[]]>([
  ['the last word is recognised later', 'Please do', 'Please do not', ['Please do not']],
  ['the only word is recognised later', '', 'Yes', ['Yes']],
  ['the microphone only heard a noise', '', '', []],
  ['the final transcript arrives too late', 'Please do', null, ['Please do']],
])('hanging up and leaving sends only what was said, and only once: %s', async (_, heard, all, said) => {
  await greeted();
  sound();
  if (heard) hear(heard);
  let understand = (_text: string) => {};
  whole = () => new Promise((settle) => (understand = settle));
  call.end();
  const left = leaveCall();
  setState({ contextOrgId: 'elsewhere', channels: [] });
  await pass(900);
  expect(sent).toEqual([]);
  // With the 900 ms above, this makes 4000 ms. `leaveCall` itself gives up only after 5000, so
  // `left` resolves here because the words recognised so far were sent.
  if (all === null) await pass(3100);
  else understand(all);
  // Signing out waits for this, so that nothing is sent in the name of the next person.
  await left;
  // A final transcript that comes after this must not send the words a second time.
  understand('much too late');
  await pass(5000);
  expect(sent.map(({ text }) => text)).toEqual(said);
});

test.each([
  ['is sent if the person continues immediately', 500, 'Never send the invoice'],
  ['is not sent if the person continues later', 3000, 'send the invoice'],
])('a single word said while an agent speaks %s', async (_, pause, text) => {
  await greeted();
  await say('Is it done?');
  answer('It will be done by Friday.');
  await pass();
  sound();
  // One word doesn't interrupt the agent, and it isn't sent on its own either: the count below is
  // still 1.
  hear('Never');
  await finishSpeech();
  await pass(pause);
  expect(sent).toHaveLength(1);
  // The transcript still begins with the earlier word. After 500 ms that word belongs to the
  // sentence; after 3000 ms it is dropped, and only `send the invoice` is sent.
  await say('Never send the invoice');
  expect(sent.at(-1)?.text).toBe(text);
});

test.each(['Yes.', 'It will take until Friday.'])(
  'the answer "%s" waits for the sentence that the person is saying, which is sent whole',
  async (text) => {
    await greeted();
    await say('How far are you?');
    hear('And the blue lamp');
    // The sentence ends 900 ms after its last words. The answer comes at 500 ms, is still waiting
    // at 700 ms, and is read once the sentence was sent at 900 ms.
    await pass(500);
    answer(text);
    await pass(200);
    // The agent waits until the person has finished.
    expect(call.view()).toMatchObject({ phase: 'hearing', heard: 'And the blue lamp' });
    await pass(200);
    expect(sent.at(-1)?.text).toBe('And the blue lamp');
    expect(call.view()).toMatchObject({ phase: 'speaking', said: text });
    await finishSpeech();
    // The second sentence has no answer yet, so the call goes back to waiting instead of
    // listening.
    expect(call.view().phase).toBe('working');
  },
);

test('two new words interrupt an agent, and the rest of its answer is not read aloud', async () => {
  await greeted();
  await say('How far are you?');
  answer('It will take until Friday. I can send you the first part.');
  await pass();
  sound();
  hear('yes');
  expect(call.view().phase).toBe('speaking');
  // With `yes` alone the agent went on speaking. The further words stop it and clear the sentence
  // that it was saying.
  hear('yes but wait');
  expect(call.view()).toMatchObject({ phase: 'hearing', said: '' });
  await pass(900);
  // Belongs to the interrupted run, so it stays silent. The answer of run `r2` below is read
  // again.
  answer('And one more thing.', 'r1');
  await pass();
  expect(call.view().phase).toBe('working');
  // Tells the agent how far it was heard. Its second sentence had not been played, so it isn't
  // included.
  expect(sent.at(-1)?.meta).toEqual({
    via: 'voice',
    voice_interrupted: { message_id: expect.any(String), heard: 'It will take until Friday.' },
  });
  answer('Sure.', 'r2');
  await pass();
  await finishSpeech();
  await pass(3000);
  // The interruption is reported with one message only. The next one has the plain `meta` again.
  await say('thanks a lot');
  expect(sent.at(-1)?.meta).toEqual({ via: 'voice' });
});

const nothing = () => {};

// Each row has what the microphone hears during the answer and after it, the time until the person
// speaks, and the phase that follows.
test.each([
  ['the microphone has just heard the answer', sound, nothing, 1000, 'listening'],
  ['the microphone heard the answer long ago', sound, nothing, 3000, 'working'],
  ['the microphone has heard another sound since', sound, sound, 1000, 'working'],
  ['the microphone did not hear the answer', nothing, nothing, 100, 'working'],
])(
  'words from an answer are only ignored if they can be its echo: %s',
  async (_, during, after, ms, phase) => {
    await greeted();
    await say('How far are you?');
    answer('It will take until Friday.');
    await pass();
    during();
    await finishSpeech();
    await pass(ms);
    after();
    await say('until Friday');
    expect(call.view().phase).toBe(phase);
    // The question is the first message. A second one means that the words counted as the person's
    // own, which they do in all rows but the first.
    expect(sent).toHaveLength(phase === 'working' ? 2 : 1);
  },
);

test('a single word is sent while the sound of an answer loads, and loading it times out', async () => {
  await greeted();
  await say('How far are you?');
  // Never delivers a sound. It fails after the time limit that the engine passes, so the test also
  // proves that there is one.
  const fetched = (_text: string, _voice: unknown, _lang: string, { timeoutMs }: TimeoutOptions) =>
    new Promise<ArrayBuffer>((_settle, fail) => setTimeout(fail, timeoutMs));
  Object.assign(getApi()!, { speak: fetched });
  answer('It will take until Friday. Is that soon enough, yes or no?');
  await pass();
  // The word also occurs in the answer, but nothing has been played yet, so it can't be an echo
  // and needs no second word.
  await say('yes');
  expect(sent.at(-1)?.text).toBe('yes');
  await pass(10_000);
  expect(call.view().notice).toBe(translate('voiceChat.voiceFailed'));
});

test('the pause that ends a sentence is measured from its last sound, not from the end of the chunk', async () => {
  await greeted();
  // The last 100 ms of the chunk are quiet.
  microphone.onSound(loud(600, 448));
  hear('How far are you?');
  // Only 448 of the 2048 samples were loud, so 100 ms of the pause had passed when the chunk
  // arrived. Of 900 ms, 800 remain.
  await pass(799);
  expect(sent).toHaveLength(0);
  await pass(1);
  expect(sent).toHaveLength(1);
});

test('muting still sends everything said before, up to the last word', async () => {
  await greeted();
  hear('Please do not');
  // The final transcript is longer than what was recognised before muting. Muting must wait for
  // it, but not for the pause that normally ends a sentence.
  whole = async () => 'Please do not send it';
  call.toggleMute();
  await pass();
  expect([call.view().phase, sent.map(({ text }) => text)]).toEqual(['muted', ['Please do not send it']]);
});

test('muting and unmuting quickly leaves one microphone open, and muting leaves none', async () => {
  // Holds one resolver per attempt to open the microphone, so the attempts can finish in the wrong
  // order.
  const starts: (() => void)[] = [];
  listening = () => new Promise((resolve) => starts.push(resolve));
  start();
  call.toggleMute();
  call.toggleMute();
  expect(call.view().phase).toBe('connecting');
  // The second attempt, made by unmuting, opens first. The first one is outdated when it opens, so
  // it has to be closed again, which leaves one.
  starts[1]?.();
  await pass();
  starts[0]?.();
  await pass();
  await finishSpeech();
  expect([open, call.view().phase]).toEqual([1, 'listening']);
  call.toggleMute();
  expect([open, call.view().phase]).toEqual([0, 'muted']);
});

test('the person can retry after a failure, even while muted', async () => {
  listening = () => Promise.reject(new CallError('audio-capture'));
  start();
  await pass();
  expect(call.view()).toMatchObject({ phase: 'error', fault: 'noMic' });
  // The failure stays visible, but the wish to mute is remembered: `retry` leads to `muted` and
  // not to a new attempt.
  call.toggleMute();
  expect(call.view().phase).toBe('error');
  call.retry();
  expect(call.view()).toMatchObject({ phase: 'muted', fault: null, notice: '' });
  listening = async () => {};
  call.toggleMute();
  await pass();
  expect(call.view().phase).toBe('listening');
});

// The call recovers from a second loss of the line after 6000 ms. After 4000 ms it gives up, with
// a fault that names what was lost.
test.each([
  ['line', 6000, 'listening', null],
  ['line', 4000, 'error', 'connect'],
  ['microphone', 4000, 'error', 'noMic'],
] as const)('losing the %s twice within %i ms leads to the phase %s', async (what, ms, phase, fault) => {
  await greeted();
  const lose = () => (what === 'line' ? line.onclose!() : microphone.onLost());
  lose();
  await pass(ms);
  lose();
  await pass(200);
  expect(call.view()).toMatchObject({ phase, fault });
});

test.each([
  [4600, 'listening'],
  [5200, 'error'],
])('after %i ms of refused connections, the phase of the call is %s', async (ms, phase) => {
  await greeted();
  // Must be set before the line closes, so that the attempts to reconnect are refused too.
  refuses = true;
  line.onclose!();
  await pass(ms);
  // At 4600 ms the call is still trying, so it is shown as weak. At 5200 ms it has given up and
  // shows the error instead.
  expect(call.view().weak).toBe(phase === 'listening');
  refuses = false;
  await pass(400);
  expect(call.view()).toMatchObject({ phase, weak: false });
});

test('a connection that recognises no words is replaced, and shown as weak until one does', async () => {
  await greeted();
  const answers = whole;
  // The service now returns no transcript at all, although the line stays open.
  whole = () => new Promise(() => {});
  for (let times = 0; times < 3; times++) {
    const deaf = line;
    // 32 chunks of 128 ms are about 4 seconds of loud sound, in which a working service would have
    // recognised something.
    for (let chunks = 0; chunks < 32; chunks++) microphone.onSound(loud(3000));
    await pass(1500);
    expect(line).not.toBe(deaf);
    expect(call.view()).toMatchObject({ phase: 'listening', weak: true });
  }
  whole = answers;
  await say('How far are you?');
  expect(call.view().weak).toBe(false);
  expect(sent.at(-1)?.text).toBe('How far are you?');
});

test("the agents' voices pause while the person speaks to another agent by push-to-talk", () => {
  start();
  call.deafen(true);
  // No time passes before the check, so `deafen` must reach the player directly.
  call.deafen(false);
  expect(hold.mock.calls).toEqual([[true], [false]]);
});

test('the person is asked to repeat what could not be sent', async () => {
  await greeted();
  sends = false;
  await say('How far are you?');
  await pass();
  expect(call.view()).toMatchObject({
    phase: 'listening',
    notice: translate('voiceChat.sendFailed'),
  });
});

test('an agent that works for a while says so once, in a group with its name', async () => {
  await greeted({ kind: 'meeting', channelId: 'c' });
  await say('Who has the list?');
  // The sentence is unfinished, so it can't be read. After 3 seconds the agent says something
  // else, which starts with its name because several agents take part.
  step('text', 'Bob is', 'r1', 'bob');
  await pass(3000);
  expect(spoken).toHaveLength(1);
  expect(spoken[0]).toMatch(/^Bob here\. ./);
  await finishSpeech();
  expect(call.view().phase).toBe('working');
  // As long as the longer limit in `AnswerWait`. The call stops waiting, and the agent hasn't
  // announced its work a second time.
  await pass(12_000);
  expect([spoken.length, call.view().phase]).toEqual([1, 'listening']);
});

test('an answer that arrived during a disconnect is read aloud, even if its thread is not open', async () => {
  const entry = (id: string, at: number, author: Message['author'], root: string | null = 'root') =>
    ({
      id,
      channel_id: 'c',
      thread_root_id: root,
      author,
      content: id,
      created_at: `2026-01-0${at}`,
    }) as Message;
  const root = entry('root', 1, { type: 'agent', id: 'ada' }, null);
  const late = entry('Done by noon.', 3, { type: 'agent', id: 'ada' });
  const listMessages = async () => [root, entry('mine-1', 2, { type: 'user', id: 'me' }), late];
  setApi(Object.assign(getApi()!, { listMessages }));
  // The store's thread contains only its root, so the answer can only come from `listMessages`.
  const thread = { items: [root], loading: false, hasMore: false, error: null };
  setState({ threads: { root: thread } });
  await greeted({ kind: 'thread', channelId: 'c', rootId: 'root' });
  await say('How far are you?');
  // The connection is back, and the thread is marked as outdated. This has to make the call fetch
  // what it missed.
  setState({ conn: 'live', threads: { root: { ...thread, stale: true } } });
  await pass();
  expect(spoken.at(-1)).toContain('Done by noon.');
});
