import { serviceNow } from '@shared/service-clock';
import { z } from 'zod';
import { NetworkError, type TalkService } from './service';
import type { Recipient } from './state';

/** How long before its request a message may seem to have arrived, because the service's clock differs slightly. */
const BEFORE_MS = 2000;

/** The error for an invalid response, which must come from something between this computer and the service. */
const INVALID_RESPONSE = 'odd answer';

const message = z.object({
  id: z.string(),
  created_at: z.string(),
  author: z.object({ type: z.string().catch(''), id: z.string().nullish().catch(null) }),
  content: z.string().catch(''),
  meta: z.record(z.string(), z.unknown()).nullish().catch(null),
});
type ChatMessage = z.output<typeof message>;

/** One attempt to post a message. */
export interface Post {
  service: TalkService;
  to: Recipient;
  channelId: string;
  since: string;
}

export interface SentMessage extends Post {
  message: ChatMessage;
}

export async function openDm(service: TalkService, to: Recipient): Promise<Post> {
  const channel = await service.askAgain('POST', `/bolm/dm/${encodeURIComponent(to.id)}`);
  const { data } = z.object({ id: z.string().min(1) }).safeParse(channel);
  if (!data) throw new NetworkError(INVALID_RESPONSE);
  return { service, to, channelId: data.id, since: new Date(serviceNow() - BEFORE_MS).toISOString() };
}

export async function messagesAfter(
  { service, channelId }: Post,
  after: string,
  ask: 'ask' | 'askAgain' = 'ask',
): Promise<ChatMessage[]> {
  const query = new URLSearchParams({ after, limit: '20' });
  const list = await service[ask]('GET', `/bolm/channels/${encodeURIComponent(channelId)}/messages?${query}`);
  return (Array.isArray(list) ? list : []).flatMap((entry) => message.safeParse(entry).data ?? []);
}

/** Looks for a message whose response got lost, because it may have arrived all the same. */
export async function findSent(post: Post, text: string): Promise<SentMessage | null> {
  const list = await messagesAfter(post, post.since, 'askAgain');
  const found = list.find(({ author, content }) => author.type === 'user' && content.trim() === text.trim());
  return found ? { ...post, message: found } : null;
}

export async function postMessage(post: Post, text: string): Promise<SentMessage> {
  try {
    const answer = await post.service.ask(
      'POST',
      `/bolm/channels/${encodeURIComponent(post.channelId)}/messages`,
      { content: text, meta: { via: 'voice' } },
    );
    const { data } = message.safeParse(answer);
    if (data) return { ...post, message: data };
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error;
    const found = await findSent(post, text);
    if (found) return found;
    throw error;
  }
  throw new NetworkError(INVALID_RESPONSE);
}
