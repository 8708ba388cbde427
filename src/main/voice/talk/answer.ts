import type { SpokenSound } from '@shared/ipc/kinds/talk-audio';
import { t } from '../../texts/t';
import { voiceCallWindow } from '../../window/call-window';
import { sendInOrder } from './outbox';
import { findSent, messagesAfter, openDm, type Post, postMessage, type SentMessage } from './post';
import { chooseRecipient } from './recipient-choice';
import { play, stopPlaying } from './recorder';
import { NetworkError, type TalkService } from './service';
import { readMs, spokenText } from './spoken-text';
import { type Recipient, talk } from './state';
import { keepUnsent } from './unsent';
import { idle, setAnswer, setView } from './view';

const WAIT_MS = 120_000;
const POLL_MS = 1500;
const NOTICE_MS = 8000;
const AFTER_SOUND_MS = 2500;
const LONGEST_SOUND_MS = 30_000;
/** Reading aloud takes at least this time per letter. If it took less, the person hasn't heard the text. */
const LETTER_MS = 20;

/** The number of the current turn. Work from an earlier turn no longer shows anything. */
let turn = 0;
let clearing: NodeJS.Timeout | undefined;
let playedSince = 0;

export function thisTurn(): () => boolean {
  const mine = turn;
  return () => mine === turn;
}

export function newTurn(): () => boolean {
  clearTimeout(clearing);
  turn += 1;
  return thisTurn();
}

/**
 * Sends the words to an agent, and shows its answer unless the person has started something else by then. `lost` is an
 * earlier attempt that may have arrived.
 */
export async function sendVoice(
  text: string,
  service: TalkService,
  isCurrent: () => boolean,
  lost: Post | null = null,
): Promise<void> {
  let post = lost;
  const show = (to?: Recipient) => {
    if (!isCurrent()) return;
    setView({ state: 'thinking', text, ...(to?.name && { to: to.name }) });
    setAnswer({ phase: 'thinking', text: null, agentId: to?.id ?? null, name: to?.name || null });
  };
  const reach = (to: Recipient) => {
    talk.lastTarget = to;
    show(to);
  };
  show();
  try {
    let sent = lost && (await findSent(lost, text));
    if (sent) reach(sent.to);
    else {
      post = null;
      const to = await chooseRecipient(service, text);
      reach(to);
      post = await openDm(service, to);
      sent = await postMessage(post, text);
    }
    talk.lastTarget = { ...sent.to, channelId: sent.channelId, orgId: service.orgId };
    if (isCurrent()) void awaitAnswer(sent, isCurrent);
  } catch (error) {
    if (isCurrent()) setAnswer(null);
    const problem =
      error instanceof NetworkError
        ? t('talk.noConnection')
        : t('talk.failed', { error: (error as Error).message });
    const retry = () => void sendInOrder(() => sendVoice(text, service, newTurn(), post));
    keepUnsent({ problem, words: text, service, retry }, isCurrent);
  }
}

/** Id of the conversation in which the main page last saw a message from an agent. */
let changedChannel: string | null = null;
let checkForNews = () => {};

/** Called by the main page, whose live socket is the first to receive an agent's answer. */
export function agentWrote(channelId: string): void {
  changedChannel = channelId;
  checkForNews();
}

/** Waits for a new message in a conversation, but only for a short time, because the main page may not report it. */
async function newMessageIn(channelId: string): Promise<void> {
  await new Promise<void>((over) => {
    setTimeout(over, POLL_MS);
    checkForNews = () => changedChannel === channelId && over();
    checkForNews();
  });
  changedChannel = null;
}

async function awaitAnswer(sent: SentMessage, isCurrent: () => boolean): Promise<void> {
  const { to, message } = sent;
  const until = Date.now() + WAIT_MS;
  while (Date.now() < until) {
    await newMessageIn(sent.channelId);
    if (!isCurrent()) return;
    const list = await messagesAfter(sent, message.created_at).catch(() => []);
    if (!isCurrent()) return;
    const answer = list.find(
      ({ id, author, content, meta }) =>
        id !== message.id &&
        author.type === 'agent' &&
        author.id === to.id &&
        content.trim() &&
        !meta?.progress &&
        !meta?.kind,
    );
    if (answer) {
      const emotion = answer.meta?.voice_emotion;
      await showAnswer(
        sent,
        spokenText(answer.content),
        typeof emotion === 'string' ? emotion : null,
        isCurrent,
      );
      return;
    }
  }
  const text = to.name ? t('talk.noAnswerFrom', { name: to.name }) : t('talk.noAnswer');
  setAnswer({ phase: 'answer', text, agentId: to.id, name: to.name || null });
  idle();
  clearIn(NOTICE_MS);
}

async function showAnswer(
  { service, to }: SentMessage,
  text: string,
  emotion: string | null,
  isCurrent: () => boolean,
): Promise<void> {
  setAnswer({ phase: 'answer', text, agentId: to.id, name: to.name || null });
  let spoken: SpokenSound | null = null;
  // During a call, the microphone would record the voice as the person's own words.
  if (text && talk.settings.answer === 'speak' && !voiceCallWindow()) {
    const voice = service.agents.find(({ id }) => id === to.id)?.voice ?? null;
    spoken = await service.speak(text, voice, emotion).catch(() => null);
    if (!isCurrent()) return;
  }
  if (spoken && play(spoken)) {
    playedSince = Date.now();
    setView({ state: 'talking', ...(to.name && { to: to.name }) });
    clearIn(readMs(text) + LONGEST_SOUND_MS);
  } else {
    idle();
    clearIn(readMs(text));
  }
}

/** Called when the answer's sound has ended or can't be played, sometimes only after it was stopped. */
export function played(): void {
  if (talk.view.state !== 'talking') return;
  idle();
  const text = talk.answer?.text ?? '';
  const isHeard = Date.now() - playedSince > text.length * LETTER_MS;
  clearIn(isHeard ? AFTER_SOUND_MS : readMs(text));
}

function clearIn(ms: number): void {
  clearTimeout(clearing);
  clearing = setTimeout(stopAnswer, ms);
}

/** Stops waiting for an answer. If it is already shown or read aloud, it disappears. */
export function stopAnswer(): void {
  newTurn();
  stopPlaying();
  setAnswer(null);
  if (['talking', 'thinking', 'error'].includes(talk.view.state)) idle();
}
