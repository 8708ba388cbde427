import type { QuestionReply } from 'bolm-ui/chat/question-card';
import { parseTile } from 'bolm-ui/chat/tile';
import { throwUnlessDone, toApiError } from '@/lib/api/api-error';
import type { Message, MessageMeta } from '@/lib/records/messages';
import { hasOptimisticAnswer, withQuestionAnswer } from '@/rules/message-rules';
import {
  isAnswer,
  optimisticAnswer,
  type QuestionAnswer,
  type QuestionErrorKey,
  questionFailure,
  questionOf,
} from '@/rules/question-rules';
import { findMessage } from '@/store/conversations/message-lists';
import { applyMessageUpdate } from '@/store/conversations/messages';
import { getApi, getState } from '../state';

const currentVersion = (message: Message) =>
  findMessage(message.channel_id, message.id, message.thread_root_id);

function setQuestionAnswer(message: Message, answer: QuestionAnswer | null, onlyIfOptimistic = false): void {
  const current = currentVersion(message);
  if (!current || (onlyIfOptimistic && !hasOptimisticAnswer(current.meta))) return;
  applyMessageUpdate({ ...current, meta: withQuestionAnswer(current.meta, answer) });
}

/** Loads the current version of the message from the service. */
async function readAgain({ id, channel_id, thread_root_id }: Message): Promise<Message | undefined> {
  const page = { around: id, limit: 25, thread_root_id: thread_root_id ?? undefined };
  return (await getApi()!.listMessages(channel_id, page)).find((each) => each.id === id);
}

/** Loads and shows the current version of a message. During a disconnect, no live event reports its changes. */
export async function reloadMessage(message: Message): Promise<Message | undefined> {
  const before = currentVersion(message);
  const answer = await readAgain(message);
  const now = currentVersion(message);
  // A version that arrived live during the request is newer than the response. `now` is undefined if the person has
  // opened another organisation or another part of the conversation.
  if (now && now !== before) return now;
  if (answer) applyMessageUpdate(answer);
  return answer;
}

/** Returns whether the service has stored exactly this answer from the person. */
async function holdsAnswer(message: Message, reply: QuestionReply): Promise<boolean> {
  const held = await readAgain(message);
  const answer = held && questionOf(held.author.type, held.meta)?.answer;
  return (
    answer?.user_id === getState().profile?.user.id &&
    String(answer?.option_ids) === String(reply.option_ids) &&
    (answer?.text ?? '') === (reply.text ?? '')
  );
}

/**
 * Shows the answer immediately and sends it. Returns null on success, or the key of an error text. `wordsLeft` means
 * that the service accepted only the option, but not the text beside it.
 */
export async function submitQuestionAnswer(
  message: Message,
  reply: QuestionReply,
): Promise<QuestionErrorKey | 'wordsLeft' | null> {
  const question = questionOf(message.author.type, message.meta);
  if (!question) return 'errorGone';
  setQuestionAnswer(message, optimisticAnswer(reply, getState().profile?.user.id ?? null));
  try {
    const result = await getApi()!
      .answerQuestion(question.id, reply)
      .catch((failure) => throwUnlessDone(failure, () => holdsAnswer(message, reply)));
    if (!isAnswer(result?.answer)) return null;
    setQuestionAnswer(message, result.answer);
    return reply.text && !result.answer.text ? 'wordsLeft' : null;
  } catch (failure) {
    const { option_ids, text } = reply;
    const { status, code } = toApiError(failure);
    // Not every service accepts text beside an option.
    if (text && option_ids.length > 0 && (status === 422 || code === 'invalid_input')) {
      return (await submitQuestionAnswer(message, { option_ids })) ?? 'wordsLeft';
    }
    const { key, answer } = questionFailure(failure);
    if (answer) setQuestionAnswer(message, answer);
    else setQuestionAnswer(message, null, true);
    return key;
  }
}

/**
 * Sends what the person decided on a message's card and updates the message without waiting for a live event. `decided`
 * returns the changes to the message, or false if it already contains a decision. If the request fails but the service
 * has stored a decision, even somebody else's, this counts as success.
 */
export async function decideOn<Answer>(
  message: Message,
  request: () => Promise<Answer>,
  decided: (now: MessageMeta, answer?: Answer) => MessageMeta | false,
): Promise<void> {
  const answer = await request().catch((failure) =>
    throwUnlessDone(failure, async () => {
      const now = await readAgain(message);
      if (!now?.meta || decided(now.meta)) return false;
      applyMessageUpdate(now);
      return true;
    }),
  );
  const current = currentVersion(message);
  const change = current?.meta && decided(current.meta, answer);
  if (change) applyMessageUpdate({ ...current, meta: { ...current.meta, ...change } });
}

const tileRev = (message: Message) => parseTile(message.meta?.tile)?.rev ?? Infinity;

/**
 * Updates a message after an action on its tile. `result` is from the response or from the failure. It is ignored if a
 * live event has already brought a newer version of the tile.
 */
export function applyTileResult(
  message: Message,
  result: { message?: Message | null; tile?: unknown } | null | undefined,
): void {
  const current = currentVersion(message);
  const { tile } = result ?? {};
  const told = result?.message ?? (tile && current ? { ...current, meta: { ...current.meta, tile } } : null);
  if (told && !(current && tileRev(told) < tileRev(current))) applyMessageUpdate(told);
}
