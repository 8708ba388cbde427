import type { RecordedAudio } from '@shared/ipc/kinds/talk-audio';
import { agentInputRecent } from 'computer-use/agent-input';
import { isScreenLocked } from 'computer-use/policy/screen-lock';
import { globalShortcut } from 'electron';
import { getAuthToken } from '../../session/session';
import { t } from '../../texts/t';
import { requestMic } from '../microphone';
import { newTurn, sendVoice, stopAnswer, thisTurn } from './answer';
import { picker } from './cat/window';
import { allSent, sendInOrder } from './outbox';
import type { Recorder } from './recorder';
import { Recording } from './recording';
import { onRelease } from './release';
import { NetworkError, type TalkService } from './service';
import { PLATFORM_KEYS, talk, type Unsent } from './state';
import { forgetUnsent, keepUnsent, seenUnsent } from './unsent';
import { draw, idle, setView, showError } from './view';

const LONGEST_MS = PLATFORM_KEYS === 'win32' ? 55_000 : 120_000;
const CANCEL = 'Escape';
const AGENT_KEYS_MS = 1000;

/** One press of the talk key. `recording` is null while the system asks for permission to use the microphone. */
interface Press {
  startedAt: number;
  recording: Recording | null;
  longest?: NodeJS.Timeout;
  /** An earlier message that couldn't be sent. The new one replaces it. */
  unsent: Unsent | undefined;
}

let press: Press | null = null;
/** The recording that has just ended, while the page still sends its last sound. */
let ending: { recording: Recording; over: Promise<boolean> } | null = null;
let mayRecord = false;

/** Returns whether a shortcut was probably pressed by an agent instead of the person. */
export const pressedByAgent = (): boolean => agentInputRecent(AGENT_KEYS_MS);

export const isPressed = (): boolean => press !== null;
/** Returns whether the person speaks or a message is being sent. Its recipient must not be changed then. */
export const isBusy = (): boolean => press !== null || allSent() !== undefined;

/** Makes the next press check the microphone's permission again, because the person may have changed it. */
export const askAboutMicAgain = (): void => {
  mayRecord = false;
};

/** Starts listening. With `pressedOnce`, a second press sends the words, so even a short time is no accident. */
export async function pressDown(pressedOnce = false): Promise<void> {
  if (press || isScreenLocked()) return;
  const mine: Press = { startedAt: 0, recording: null, unsent: seenUnsent() };
  press = mine;
  picker.close();
  talk.errorsMuted = false;
  stopAnswer();
  if (getAuthToken() && !mayRecord) mayRecord = (await requestMic()) !== 'denied';
  await ending?.over;
  // In the meantime, the key was released, the screen locked or the press cancelled.
  if (press !== mine) return;
  // Read only now, because the person may have signed out while the system asked about the microphone.
  const token = getAuthToken();
  if (!token || !mayRecord) {
    press = null;
    if (!token) showError(t('talk.signedOut'));
    else showError(t('talk.noMic'), 'mic');
    return;
  }
  mine.startedAt = pressedOnce ? Number.NEGATIVE_INFINITY : Date.now();
  mine.longest = setTimeout(() => void pressUp(), LONGEST_MS);
  // The key watcher doesn't run in this case, so Escape is registered globally, but only during the recording.
  if (pressedOnce) globalShortcut.register(CANCEL, () => pressedByAgent() || cancelPress());
  setView({ state: 'listening', text: '…' });
  mine.recording = new Recording(token, (text) => {
    if (press === mine) listening({ text });
  });
}

export async function pressUp(cancelled = false): Promise<void> {
  const mine = press;
  press = null;
  if (!mine?.recording) return;
  clearTimeout(mine.longest);
  globalShortcut.unregister(CANCEL);
  if (cancelled) idle();
  const isCurrent = thisTurn();
  await send(wordsOf(mine, mine.recording, cancelled, isCurrent), mine.recording.service, isCurrent);
}

/** Ends the press without sending anything. */
export const cancelPress = (): void => void pressUp(true);

/** Sends the words after all earlier ones, whatever the person does next. Resolves as soon as they are recognised. */
async function send(
  words: Promise<string | null>,
  service: TalkService,
  isCurrent: () => boolean,
): Promise<void> {
  void sendInOrder(async (before) => {
    const text = await words;
    await before;
    if (text !== null) await sendVoice(text, service, isCurrent);
  });
  await words;
}

/** Ends the recording and returns its words, or null if there is nothing to send. */
async function wordsOf(
  { startedAt, unsent }: Press,
  recording: Recording,
  cancelled: boolean,
  isCurrent: () => boolean,
): Promise<string | null> {
  ending = { recording, over: recording.stop() };
  const hasSound = await ending.over;
  ending = null;
  const decide = (text: string) => onRelease({ heldMs: Date.now() - startedAt, text, cancelled });
  let text: string | null = '';
  if (hasSound && decide('…').send) {
    if (isCurrent()) setView({ state: 'thinking', text: recording.text || talk.view.text || '…' });
    text = await recognise(recording, isCurrent);
    if (text === null) return null;
  } else recording.drop();
  const decision = decide(text);
  if (decision.send) {
    forgetUnsent(unsent);
    return decision.text;
  }
  if (cancelled || !isCurrent()) return null;
  if (decision.reason === 'empty') showError(t('talk.empty'));
  else idle();
  return null;
}

/** Returns the text of a recording. After a failure, returns null and keeps the recording for a retry. */
async function recognise(recording: Recording, isCurrent: () => boolean): Promise<string | null> {
  try {
    return await recording.recognise();
  } catch (error) {
    const problem = t(error instanceof NetworkError ? 'talk.noConnection' : 'talk.noTranscribe');
    const { text: words, service } = recording;
    keepUnsent({ problem, words, service, retry: () => void recogniseAgain(recording) }, isCurrent);
    return null;
  }
}

async function recogniseAgain(recording: Recording): Promise<void> {
  const isCurrent = newTurn();
  setView({ state: 'thinking', text: recording.text || '…' });
  const recognised = recognise(recording, isCurrent).then((text) => text?.trim());
  await send(
    recognised.then((text) => text || null),
    recording.service,
    isCurrent,
  );
  if ((await recognised) === '' && isCurrent()) showError(t('talk.empty'));
}

function listening(change: { text: string } | { level: number }): void {
  if (talk.view.state !== 'listening') return;
  talk.view = { ...talk.view, ...change };
  draw();
}

/** Returns the current recording if this page makes it. Late messages from the other page are ignored. */
const heardBy = (recorder: Recorder | null): Recording | null => {
  const recording = press?.recording ?? ending?.recording;
  return recorder !== null && recording?.recorder === recorder ? recording : null;
};

export function hearLevel(recorder: Recorder | null, level: number): void {
  if (press && heardBy(recorder)) listening({ level });
}
export const hearSound = (recorder: Recorder | null, chunk: Uint8Array): void =>
  heardBy(recorder)?.push(chunk);
export const hearEnd = (recorder: Recorder | null, audio: RecordedAudio | null): void =>
  heardBy(recorder)?.end(audio);
