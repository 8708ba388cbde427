import type { QuestionLabels, QuestionReply } from 'bolm-ui/chat/question-card';
import { isRecord } from 'bolm-ui/fields';
import { ApiError, NO_RESPONSE } from '@/lib/api/api-error';
import type { AuthorType, Message } from '@/lib/records/messages';

/** An answer without a `message_id` is already shown, but not yet confirmed by the service. */
export interface QuestionAnswer extends Partial<QuestionReply> {
  message_id?: string | null;
  user_id?: string | null;
  [field: string]: unknown;
}

interface Question {
  id: string;
  answer: QuestionAnswer | null;
  [field: string]: unknown;
}

/** Keys of the question card's error messages. */
export type QuestionErrorKey = Extract<keyof QuestionLabels, `error${string}`>;

export const isAnswer = (value: unknown): value is QuestionAnswer => isRecord(value);

export function questionOf(author: AuthorType, meta: Message['meta']): Question | null {
  const question = meta?.question;
  if (author !== 'agent' || !isRecord(question) || typeof question.id !== 'string') return null;
  return { ...question, id: question.id, answer: isAnswer(question.answer) ? question.answer : null };
}

export const optimisticAnswer = (reply: QuestionReply, userId: string | null): QuestionAnswer => ({
  ...reply,
  user_id: userId,
});

const ERROR_KEYS: Record<string, QuestionErrorKey> = {
  already_answered: 'errorAnswered',
  already_decided: 'errorAnswered',
  expired: 'errorExpired',
  owner_only: 'errorOwner',
  invalid_input: 'errorInput',
  not_found: 'errorGone',
};

/** Returns the key of the error message for a failed reply, and the answer that the service already has, if any. */
export function questionFailure(failure: unknown): { key: QuestionErrorKey; answer?: QuestionAnswer } {
  if (!(failure instanceof ApiError)) return { key: 'errorGeneric' };
  const key =
    ERROR_KEYS[failure.code ?? ''] ??
    (failure.status === NO_RESPONSE ? 'errorNetwork' : failure.status === 404 ? 'errorGone' : 'errorGeneric');
  const answer = failure.detail?.answer;
  return isAnswer(answer) ? { key, answer } : { key };
}
