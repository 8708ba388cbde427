import { readQuestion } from 'bolm-ui/chat/question-card';
import { useState } from 'react';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import type { Message } from '@/lib/records/messages';
import { questionOf } from '@/rules/question-rules';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** The message in which an agent asks, and its question while nobody has answered. */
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
      // One can still answer in one's own words.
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
    /** Until the board is loaded anew, the message at hand doesn't know of it. */
    noteAnswer: () => setAnswered(true),
  };
}
