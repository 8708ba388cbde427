import { readQuestion } from 'bolm-ui/chat/question-card';
import { useState } from 'react';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import type { Message } from '@/lib/records/messages';
import { questionOf } from '@/rules/question-rules';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** Loads the message in which an agent asks, and returns its question until somebody has answered it. */
export function useAskingMessage({ place }: BoardCard, { message_id: messageId }: BoardNeed) {
  const { channel_id: channelId, thread_root_id: rootId } = place;
  const canLoad = Boolean(messageId && channelId);
  const [message, setMessage] = useState<Message>();
  const [loading, setLoading] = useState(canLoad);
  const [answered, setAnswered] = useState(false);

  useLoad(`${channelId} ${rootId} ${messageId}`, async (isLatest) => {
    setMessage(undefined);
    setAnswered(false);
    setLoading(canLoad);
    if (!messageId || !channelId) return;
    const messages = await getApi()!
      .listMessages(channelId, { around: messageId, limit: 3, thread_root_id: rootId ?? undefined })
      // Without the question, the person can still answer in their own words.
      .catch(() => []);
    if (!isLatest()) return;
    setMessage(messages.find(({ id }) => id === messageId));
    setLoading(false);
  });

  const question = message && readQuestion(questionOf(message.author.type, message.meta));
  return {
    message,
    question: question && !question.answer && !answered ? question : null,
    loading,
    /** Marks the question as answered, since the loaded message doesn't contain the answer. */
    noteAnswer: () => setAnswered(true),
  };
}
