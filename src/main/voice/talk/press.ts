import type { RecordedAudio } from '@shared/ipc/kinds/talk-audio';
import { isScreenLocked } from 'computer-use/policy/screen-lock';
import { getAuthToken } from '../../session/session';
import { t } from '../../texts/t';
import { requestMic } from '../microphone';
import { currentTurn, sendVoice, stopAnswer } from './answer';
import { picker } from './cat/window';
import type { Recorder } from './recorder';
import { Recording } from './recording';
import { onRelease } from './release';
import { NetworkError } from './service';
import { PLATFORM_KEYS, talk } from './state';
import { connectionError, draw, idle, setView, showError } from './view';

const LONGEST_MS = PLATFORM_KEYS === 'win32' ? 55_000 : 120_000;

/** One press of the talk key, from its first moment on: while the system asks about the microphone, nothing records. */
interface Press {
  startedAt: number;
  recording: Recording | null;
  longest?: NodeJS.Timeout;
}

let press: Press | null = null;
/** Its words are still being recognised. */
let released: Recording | null = null;
let mayRecord = false;

export const isPressed = (): boolean => press !== null;
/** The list of agents would change whom the words go to. */
export const isBusy = (): boolean => press !== null || released !== null;

/** The person may have changed the microphone's permission. */
export const askAboutMicAgain = (): void => {
  mayRecord = false;
};

/** `pressedOnce`: the key isn't held, and pressed again to send; however quickly, that is no accident. */
export async function pressDown(pressedOnce = false): Promise<void> {
  if (isBusy() || isScreenLocked()) return;
  const mine: Press = { startedAt: 0, recording: null };
  press = mine;
  picker.close();
  talk.errorsMuted = false;
  stopAnswer();
  if (getAuthToken() && !mayRecord) mayRecord = (await requestMic()) !== 'denied';
  // Let go, locked or cancelled meanwhile.
  if (press !== mine) return;
  // After the question: the person may have signed out during it.
  const token = getAuthToken();
  if (!token || !mayRecord) {
    press = null;
    if (!token) showError(t('talk.signedOut'));
    else showError(t('talk.noMic'), 'mic');
    return;
  }
  mine.startedAt = pressedOnce ? Number.NEGATIVE_INFINITY : Date.now();
  mine.longest = setTimeout(() => void pressUp(), LONGEST_MS);
  setView({ state: 'listening', text: '…', level: 0 });
  mine.recording = new Recording(token, (text) => {
    if (press === mine) listening({ text });
  });
}

export async function pressUp(cancelled = false): Promise<void> {
  const mine = press;
  press = null;
  if (!mine?.recording) return;
  clearTimeout(mine.longest);
  released = mine.recording;
  try {
    await finish(mine.recording, mine.startedAt, cancelled);
  } finally {
    released = null;
  }
}

/** Nothing of it is sent. */
export const cancelPress = (): void => void pressUp(true);

async function finish(recording: Recording, startedAt: number, cancelled: boolean): Promise<void> {
  const turn = currentTurn();
  const hasSound = await recording.stop();
  if (turn !== currentTurn()) {
    recording.drop();
    return idle();
  }
  const decide = (text: string) => onRelease({ heldMs: Date.now() - startedAt, text, cancelled });
  let text = '';
  if (hasSound && decide('…').send) {
    setView({ state: 'thinking', text: recording.text || talk.view.text || '…' });
    const recognised = await recognise(recording, turn);
    if (recognised === null) return;
    text = recognised;
  } else recording.drop();
  const decision = decide(text);
  if (decision.send) void sendVoice(decision.text, recording.service);
  else if (decision.reason === 'empty') showError(t('talk.empty'));
  else idle();
}

/** Null when it failed, which the person then sees, or when they have stopped it. */
async function recognise(recording: Recording, turn: number): Promise<string | null> {
  try {
    const text = await recording.recognise();
    return turn === currentTurn() ? text : null;
  } catch (error) {
    if (turn !== currentTurn()) return null;
    const retry = () => void recogniseAgain(recording);
    if (error instanceof NetworkError) connectionError(retry);
    else {
      talk.retry = retry;
      showError(t('talk.noTranscribe'), 'retry');
    }
    return null;
  }
}

async function recogniseAgain(recording: Recording): Promise<void> {
  const turn = currentTurn();
  setView({ state: 'thinking', text: '…' });
  const text = await recognise(recording, turn);
  if (text === null) return;
  if (text.trim()) void sendVoice(text, recording.service);
  else showError(t('talk.empty'));
}

function listening(change: { text: string } | { level: number }): void {
  if (talk.view.state !== 'listening') return;
  talk.view = { ...talk.view, ...change };
  draw();
}

/** From the recording page. What another one still says is of no interest. */
const heardBy = (recorder: Recorder | null): Recording | null => {
  const recording = press?.recording ?? released;
  return recorder !== null && recording?.recorder === recorder ? recording : null;
};

export function hearLevel(recorder: Recorder | null, level: number): void {
  if (press && heardBy(recorder)) listening({ level });
}
export const hearSound = (recorder: Recorder | null, chunk: Uint8Array): void =>
  heardBy(recorder)?.push(chunk);
export const hearEnd = (recorder: Recorder | null, audio: RecordedAudio | null): void =>
  heardBy(recorder)?.end(audio);
