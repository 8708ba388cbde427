import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { questionOf } from '@/rules/question-rules';

interface OpenQuestion {
  messageId: string;
  agentId: string | null;
  /** Whether only the agent has written since the question. If so, the person can answer without a mention. */
  next: boolean;
}

/** Returns the ids of messages whose question this person answered by writing instead of using its card. */
export function questionsAnsweredInChat(
  messages: readonly Message[],
  myId: string | undefined,
): ReadonlySet<string> {
  const answered = new Set<string>();
  let open: OpenQuestion[] = [];
  for (const message of messages) {
    const { author, mentions = [], meta } = message;
    if (isDeletedMessage(message) || author.type === 'system') continue;
    if (author.type === 'user' && author.id === myId) {
      for (const { messageId, agentId, next } of open) {
        if (mentions.length > 0 ? mentions.includes(agentId ?? '') : next) answered.add(messageId);
      }
      open = open.filter(({ messageId }) => !answered.has(messageId));
    }
    for (const question of open) question.next &&= author.id === question.agentId;
    const question = questionOf(author.type, meta);
    if (question && !question.answer) open.push({ messageId: message.id, agentId: author.id, next: true });
  }
  return answered;
}
