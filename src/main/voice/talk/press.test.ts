/*
 * Runs whole presses of the talk key through the real press, outbox, recording and posting code,
 * from the key going down to the answer or the error on screen. The edges are replaced: the
 * session, the microphone permission, the windows, the recording page and Electron's network
 * calls. A test scripts the service by path, moves a fake clock, then checks `talk.view`,
 * `talk.answer` and the requested paths. `talk` and the variables inside press.ts live as long as
 * the module, so what one test leaves there reaches the next unless a hook or the test itself
 * resets it.
 */
import { type BrowserWindow, clipboard, net } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { voiceCallWindow } from '../../window/call-window';
import { openInMain } from '../../window/open-in-main';
import { requestMic } from '../microphone';
import { onTalkSettings, openConversation, runAction, setCatVisible } from './actions';
import { agentWrote, newTurn, sendVoice, stopAnswer } from './answer';
import { askAboutMicAgain, cancelPress, hearEnd, hearSound, isBusy, pressDown, pressUp } from './press';
import { readAgents } from './recipients';
import { setRecording } from './recorder';
import { TalkService } from './service';
import { catVisible, shownView, storeSettings, talk } from './state';

// Vitest hoists these mocks above the imports, so the modules under test load them. Without a
// token, `pressDown` would end with the signed-out error before recording.
vi.mock('../../session/session', () => ({ getAuthToken: () => 'token' }));
vi.mock('../microphone', () => ({ requestMic: vi.fn() }));
vi.mock('../../window/call-window', () => ({ voiceCallWindow: vi.fn(() => null) }));
vi.mock('../../window/open-in-main', () => ({ openInMain: vi.fn() }));
vi.mock('computer-use/device-link', () => ({ getDeviceState: () => ({ enabled: false }) }));
vi.mock('./island-feed', () => ({ pushIsland() {}, pushIslandSettings() {} }));
vi.mock('./recorder', () => ({
  recorderNow: () => 'island',
  setRecording: vi.fn(),
  play: () => true,
  stopPlaying() {},
}));

/** Makes live recognition fail, so that all recordings are uploaded. */
class NoSocket {
  constructor() {
    throw new Error('none');
  }
}

/**
 * An Error is thrown, as `fetch` does when the network fails; a Promise lets a test hold a
 * response back.
 */
type Answer = Response | Error | Promise<Response>;
/**
 * Returns the list of requested paths, which keeps growing as requests come in. Failed requests
 * count too, because the path is added before the answer is awaited. Query and method are left
 * out, so posting a message and reading the channel look the same.
 */
const service = (answers: (path: string) => Answer) => {
  const asked: string[] = [];
  vi.spyOn(net, 'fetch').mockImplementation(async (address) => {
    const path = new URL(`${address}`).pathname;
    asked.push(path);
    const answer = await answers(path);
    if (answer instanceof Error) throw answer;
    return answer;
  });
  return asked;
};
const message = (id: string, type: string, content: string) => ({
  id,
  created_at: '2026-01-01T10:00:00Z',
  author: { type, id: 'a' },
  content,
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(net, 'WebSocket', 'get').mockReturnValue(NoSocket as never);
  vi.mocked(requestMic).mockResolvedValue('granted');
  vi.mocked(setRecording).mockClear();
});
afterEach(() => {
  stopAnswer();
  talk.unsent = [];
  vi.useRealTimers();
});

test('nothing is recorded if the press ends while the system asks about the microphone', async () => {
  for (const end of [() => pressUp(), cancelPress]) {
    // Needed in the second round: the first one stores the permission although its press is over,
    // and `pressDown` would then no longer ask.
    askAboutMicAgain();
    let allow = (_answer: 'granted') => {};
    vi.mocked(requestMic).mockReturnValue(new Promise((settle) => (allow = settle)));
    void pressDown();
    expect(isBusy()).toBe(true);
    // The press is gone before the permission arrives. `pressDown` then finds that `press` is no
    // longer its own and returns before it creates a Recording.
    end();
    allow('granted');
    await vi.advanceTimersByTimeAsync(0);
    expect([isBusy(), talk.view.state]).toEqual([false, 'idle']);
  }
  expect(setRecording).not.toHaveBeenCalled();
});

/** Simulates speaking for `ms`. The page responds immediately to the end of the recording. */
async function speak(ms: number): Promise<void> {
  vi.mocked(setRecording).mockImplementation((_page, on) => {
    // The reply must not come synchronously. `stop` calls `setRecording` before `wordsOf` has
    // assigned `ending`, so `heardBy` would find no recording, drop the reply and leave `stop`
    // waiting for its 4000 ms limit.
    if (!on) queueMicrotask(() => hearEnd('island', { data: new Uint8Array(), type: 'audio/pcm' }));
  });
  await pressDown();
  hearSound('island', new Uint8Array(4));
  // The recording belongs to the island page, so these 100 bytes must be ignored.
  hearSound('cat', new Uint8Array(100));
  await vi.advanceTimersByTimeAsync(ms);
  await pressUp();
}

test('a recording that couldn’t be recognised can be retried, and doesn’t block the key', async () => {
  const uploads: number[] = [];
  let works = false;
  const asked = service((path) => {
    if (path !== '/bolm/transcribe') return new Response('{}', { status: 500 });
    uploads.push((vi.mocked(net.fetch).mock.lastCall![1]!.body as Uint8Array).byteLength);
    return works ? Response.json({ text: ' ' }) : new TypeError('offline');
  });
  // 399 ms counts as an accident and uploads nothing, while 400 ms is enough. The fake clock makes
  // the held time exact.
  await speak(399);
  expect([talk.view.state, asked]).toEqual(['idle', []]);
  await speak(400);
  expect([talk.view.error?.actions.at(-1)?.id, isBusy()]).toEqual(['retry', false]);
  works = true;
  runAction('retry');
  await vi.advanceTimersByTimeAsync(0);
  // One upload for the press and one for the retry, each with a 44-byte WAV header and the 4 bytes
  // from the island page.
  expect(uploads).toEqual([48, 48]);
  expect(talk.view.state).toBe('error');
});

test('a message whose response got lost is not sent twice, not even by Retry', async () => {
  talk.agents = [];
  let lookUp: Answer = new TypeError('offline');
  const asked = service((path) => {
    if (path === '/bolm/voice/target') return Response.json({ agent_id: 'a', name: 'Ada' });
    if (path === '/bolm/dm/a') return Response.json({ id: 'c' });
    return lookUp;
  });
  // Not awaited, so that the clock can be moved while the message is still being sent.
  void sendVoice('Ja bitte', new TalkService(), newTurn());
  await vi.advanceTimersByTimeAsync(5000);
  expect(talk.view.error?.actions.at(-1)?.id).toBe('retry');
  // The agent's message has the same text but the wrong author type. The person's message matches
  // despite its trailing space, because `findSent` compares trimmed texts.
  lookUp = Response.json([message('old', 'agent', 'Ja bitte'), message('m', 'user', 'Ja bitte ')]);
  asked.length = 0;
  runAction('retry');
  await vi.advanceTimersByTimeAsync(100);
  // A second post would get this list as its response, which `postMessage` rejects as invalid. The
  // single request together with the state 'thinking' therefore shows that the message was looked
  // up.
  expect([asked, talk.view]).toEqual([
    ['/bolm/channels/c/messages'],
    { state: 'thinking', text: 'Ja bitte', to: 'Ada' },
  ]);
});

test('a message stays in the organisation where it was spoken, even if the person opens another one', async () => {
  talk.orgId = 'here';
  talk.agents = readAgents([{ id: 'ada', name: 'Ada' }]);
  storeSettings({ target: 'ada' });
  let isThere = false;
  const asked = service((path) => {
    if (path === '/bolm/transcribe') {
      // The switch happens during the upload, after the recording has created its TalkService but
      // before the recipient is chosen. Ada is missing from the new list, so the old one must
      // still be used.
      talk.orgId = 'elsewhere';
      talk.agents = readAgents([{ id: 'tom', name: 'Tom' }]);
      return Response.json({ text: 'Nur für uns' });
    }
    if (path.startsWith('/bolm/dm/') && !isThere) return new TypeError('offline');
    if (path === '/bolm/dm/ada') return Response.json({ id: 'c' });
    return Response.json(message('m', 'user', 'Nur für uns'));
  });
  await speak(500);
  await vi.advanceTimersByTimeAsync(3000);
  isThere = true;
  runAction('retry');
  await vi.advanceTimersByTimeAsync(0);
  const organisations = vi
    .mocked(net.fetch)
    .mock.calls.map(([, sent]) => new Headers(sent?.headers).get('X-Bolm-Org'));
  expect([asked.at(-1), new Set(organisations)]).toEqual(['/bolm/channels/c/messages', new Set(['here'])]);
  openConversation();
  expect(openInMain).toHaveBeenLastCalledWith('bolm:open-channel', 'c', 'here');
  talk.orgId = 'here';
  openConversation();
  expect(openInMain).toHaveBeenLastCalledWith('bolm:deep-link', 'zavi-bolm://dm/ada');
  // The hooks don't reset these two, so later tests would inherit them.
  talk.orgId = undefined;
  storeSettings({ target: 'auto' });
});

test('the late failure of an earlier message never disturbs the next press', async () => {
  let fail = (_answer: Response) => {};
  service(() => new Promise<Response>((settle) => (fail = settle)));
  void sendVoice('Alt', new TalkService(), newTurn());
  await vi.advanceTimersByTimeAsync(10);
  await pressDown();
  // `askWhoFits` rethrows a 401 instead of trying a fallback recipient, so the old message fails
  // while the new press is listening.
  fail(new Response('{}', { status: 401 }));
  await vi.advanceTimersByTimeAsync(10);
  expect([talk.view.state, talk.answer]).toEqual(['listening', null]);
  cancelPress();
  // Longer than the 4000 ms that `stop` waits for a page that doesn't reply.
  await vi.advanceTimersByTimeAsync(5000);
  expect(isBusy()).toBe(false);
});

test('an unsent message stays until the person speaks again or copies it', async () => {
  // Each upload takes one text. The press of 100 ms uploads nothing and so uses none up.
  const texts = ['One', ' ', 'Two'];
  service((path) =>
    path === '/bolm/transcribe'
      ? Response.json({ text: texts.shift() })
      : Response.json({ detail: 'Not now' }, { status: 403 }),
  );
  const seen = () => shownView().error?.text.split('\n').at(-1);
  const settle = () => vi.advanceTimersByTimeAsync(60_000);
  await speak(500);
  await settle();
  expect(seen()).toBe('“One”');
  // Neither an accidental press nor silence replaces the unsent message.
  await speak(100);
  await speak(500);
  expect(seen()).toBe('Didn’t catch that');
  await settle();
  expect(seen()).toBe('“One”');
  await speak(500);
  await settle();
  expect(seen()).toBe('“Two”');
  runAction('copy');
  expect([await clipboard.readText(), seen()]).toEqual(['Two', undefined]);
});

test('an answer is fetched as soon as the main page has seen it', async () => {
  const answered = [message('m', 'user', 'Ja'), message('n', 'agent', 'Gern.')];
  const asked = service((path) => {
    if (path === '/bolm/voice/target') return Response.json({ agent_id: 'a', name: 'Ada' });
    if (path === '/bolm/dm/a') return Response.json({ id: 'c' });
    // Both requests have the same path, so the method decides: posting returns the person's
    // message, reading returns the whole list.
    return Response.json(vi.mocked(net.fetch).mock.lastCall![1]?.method === 'POST' ? answered[0] : answered);
  });
  await sendVoice('Ja', new TalkService(), newTurn());
  agentWrote('elsewhere');
  await vi.advanceTimersByTimeAsync(100);
  // The three requests are the recipient, the conversation and the post. News from another channel
  // adds none.
  expect([asked.length, talk.answer?.phase]).toEqual([3, 'thinking']);
  agentWrote('c');
  await vi.advanceTimersByTimeAsync(0);
  expect(talk.answer?.text).toBe('Gern.');
});

test('an answer is not read aloud during a call, which would record it as the person’s words', async () => {
  storeSettings({ answer: 'speak' });
  const asked = service((path) => {
    if (path === '/bolm/voice/target') return Response.json({ agent_id: 'a', name: 'Ada' });
    if (path === '/bolm/dm/a') return Response.json({ id: 'c' });
    if (path === '/llm/tts') return new Response('sound');
    const isPost = vi.mocked(net.fetch).mock.lastCall![1]?.method === 'POST';
    return Response.json(isPost ? message('m', 'user', 'Ja') : [message('n', 'agent', 'Gern.')]);
  });
  // The round with the call must come first, because `asked` covers both rounds and would still
  // contain the speech request of an earlier one.
  for (const inCall of [true, false]) {
    vi.mocked(voiceCallWindow).mockReturnValue(inCall ? ({} as BrowserWindow) : null);
    await sendVoice('Ja', new TalkService(), newTurn());
    await vi.advanceTimersByTimeAsync(1500);
    expect([talk.answer?.text, asked.includes('/llm/tts')]).toEqual(['Gern.', !inCall]);
  }
});

test('push-to-talk returns to its default place when it is shown again, and listeners are notified', () => {
  const heard: string[] = [];
  const end = onTalkSettings(({ place }) => heard.push(place));
  setCatVisible(false);
  const hidden = [catVisible(), talk.errorsMuted];
  setCatVisible(true);
  end();
  // The listener has been removed by now, so this change must not add a third entry to `heard`.
  setCatVisible(true);
  expect([hidden, catVisible(), talk.errorsMuted]).toEqual([[false, true], true, false]);
  expect(heard).toEqual(['off', 'notch']);
});
