import { readQuestion } from 'bolm-ui/chat/question-card';
import type { Message } from '@/lib/records/messages';
import { speechText } from './speech-text';

/** Returns an agent's unanswered question with its choices, to be read aloud in place of its card. Otherwise null. */
export function openQuestion({ author, meta }: Message): string | null {
  const question = author.type === 'agent' ? readQuestion(meta?.question) : null;
  if (!question || question.answer) return null;
  const choices = question.options.map(({ label }) => label).join(', ');
  return speechText(choices ? `${question.question} ${choices}.` : question.question) || null;
}
