/*
 * Puts an in-memory service behind the shared API client, so that store code can be tested without
 * a network. The constructor wraps each function from `answers` in `request`, then installs the
 * client and a loaded state globally, replacing those of the test before. `request` records the
 * call and runs the work on the stored arrays at once, then settles the promise after `delay` or
 * through a queued `hold`. New and changed messages also go out through `announce`.
 */
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError, NO_RESPONSE, TIMED_OUT_TEXT } from '@/lib/api/api-error';
import type { MessageBody } from '@/lib/api/conversations';
import type { MessagePage } from '@/lib/api/start-paths';
import type { TimeoutOptions } from '@/lib/api/timeout';
import type { Channel, Message, ThreadItem } from '@/lib/records/messages';
import { getApi, INITIAL_APP_STATE, setApi, setState } from '../state';

export const ME = 'u-me';
export const OTHER = 'u-other';
export const AGENT = 'a-1';

/** Returns the ISO time `n` seconds after the fixed start of the test's time. */
export const at = (n: number) => new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString();

export const channel = (id: string, fields: Partial<Channel> = {}): Channel => ({
  id,
  kind: 'channel',
  name: id,
  topic: null,
  members: [{ type: 'user', id: ME }],
  unread_count: 0,
  ...fields,
});

type Method = keyof ApiClient & string;

interface Held {
  answer: () => void;
  fail: (status: number) => void;
}

let services = 0;

/**
 * A service in memory. It processes every request immediately, but `hold` delays the response, so that a test can
 * change something in between.
 */
export class TestService {
  channels: Channel[] = [channel('general'), channel('random')];
  threads: ThreadItem[] = [];
  readonly messages: Message[] = [];
  /** Called for every new or changed message, like a live event. */
  announce: (type: 'message.created' | 'message.updated', message: Message) => void = () => {};
  /** Returns a promise for which every response waits. */
  delay: () => Promise<void> = () => Promise.resolve();
  /**
   * The arguments follow the method name, as in `['openDm', 'a-1']`. Held and failed requests are
   * listed too, because the entry is made before the work runs.
   */
  readonly calls: [Method, ...unknown[]][] = [];
  private clock = 0;
  /** Part of all message ids. The page remembers some ids across tests, so each service needs its own. */
  private readonly serial = ++services;
  /**
   * One queue per method, first in, first out: two holds of `postMessage` catch the next two
   * posts, and the third is answered normally.
   */
  private readonly holds = new Map<Method, ((held: Held) => void)[]>();

  constructor() {
    const answers = this.answers();
    const client: Record<string, unknown> = {
      // These two stay outside `request`: they return their value directly instead of a promise
      // and don't appear in `calls`.
      assetUrl: (path: string) => `https://service.test${path}`,
      contextHeaderValue: () => 'personal',
    };
    for (const [name, work] of Object.entries(answers)) {
      client[name] = (...args: never[]) =>
        this.request(name as Method, args, work as (...a: never[]) => unknown);
    }
    setApi(client as unknown as ApiClient);
    setState({
      ...INITIAL_APP_STATE,
      phase: 'ready',
      loading: false,
      profile: { user: { id: ME } } as never,
      channels: this.channels,
    });
  }

  /** Returns the id of the nth message. */
  id = (n: number) => `m${this.serial}-${n}`;

  /** Delays the response to the next request of this kind. Resolves when that request is made. */
  hold(method: Method): Promise<Held> {
    return new Promise((resolve) => this.holds.set(method, [...(this.holds.get(method) ?? []), resolve]));
  }

  /** Adds a message, by default from another person in the general channel. */
  write(fields: Partial<Message> = {}): Message {
    // The first message gets clock 1, so its id ends in `-1` and its time is 00:00:01. `page`
    // relies on later entries having later times, so a test that sets `created_at` must keep that
    // order.
    this.clock++;
    const message: Message = {
      id: this.id(this.clock),
      channel_id: 'general',
      thread_root_id: null,
      author: { type: 'user', id: OTHER },
      content: `text ${this.clock}`,
      created_at: at(this.clock),
      ...fields,
    };
    this.messages.push(message);
    this.announce('message.created', message);
    // A reply causes two events: `message.created` for itself, then `message.updated` for its root
    // with the count raised, say from undefined to 1. Outside a thread, the root id is null and
    // matches nothing.
    const root = this.messages.find((entry) => entry.id === message.thread_root_id);
    if (root) this.change(root.id, { reply_count: (root.reply_count ?? 0) + 1 });
    return message;
  }

  change(id: string, fields: Partial<Message>): Message {
    const index = this.messages.findIndex((message) => message.id === id);
    // A new object replaces the old one, so a message that a test got earlier keeps its old
    // fields.
    this.messages[index] = { ...this.messages[index]!, ...fields };
    this.announce('message.updated', this.messages[index]);
    return this.messages[index];
  }

  count = (method: Method) => this.calls.filter(([name]) => name === method).length;

  private request(method: Method, args: never[], work: (...args: never[]) => unknown): Promise<unknown> {
    this.calls.push([method, ...args]);
    let answer: unknown;
    let failure: unknown;
    try {
      answer = work(...args);
    } catch (error) {
      failure = error;
    }
    // The work has run by now, so even a held request has already changed the data and announced
    // it: a posted message can arrive before the response to its post.
    const caught = this.holds.get(method)?.shift();
    if (!caught) {
      return this.delay().then(() => {
        if (failure) throw failure;
        return answer;
      });
    }
    return new Promise((resolve, reject) => {
      const { timeoutMs } = (args.at(-1) ?? {}) as TimeoutOptions;
      // Held requests alone can time out, with the options taken from the last argument. The first
      // outcome counts: a later `answer` or `fail` has no effect, though the work remains done.
      if (timeoutMs) setTimeout(() => reject(new ApiError(NO_RESPONSE, TIMED_OUT_TEXT)), timeoutMs);
      caught({
        answer: () => (failure ? reject(failure) : resolve(answer)),
        fail: (status) => reject(new ApiError(status, `failed with ${status}`, `/${method}`)),
      });
    });
  }

  private answers() {
    return {
      getProfile: () => ({ user: { id: ME } }),
      listOrgs: () => [],
      listAgents: () => [],
      listHumans: () => [],
      getRuns: () => [],
      listRunErrors: () => ({ errors: [], total: 0 }),
      listBoard: () => [],
      listChannels: () => this.channels,
      listMessages: (channelId: string, page: MessagePage) => this.page(channelId, page),
      postMessage: (channelId: string, body: MessageBody) =>
        this.write({
          channel_id: channelId,
          author: { type: 'user', id: ME },
          content: body.content,
          thread_root_id: body.thread_root_id ?? null,
          ...(body.meta && { meta: body.meta }),
        }),
      deleteChannel: () => undefined,
      deleteMessage: () => undefined,
      deleteAttachment: () => undefined,
      deleteSentAttachment: () => null,
      markRead: () => 0,
      markUnread: (id: string) => ({
        channel_id: this.messages.find((message) => message.id === id)?.channel_id,
        unread_count: 1,
      }),
      // `~` sorts after the digits of an ISO time, so without `before` all threads fit. With three
      // fitting threads and a limit of 2, two are returned and `has_more` is true, while
      // `unread_total` still covers all threads.
      listThreads: ({ before = '~', limit = 100 }: { before?: string; limit?: number }) => {
        const fitting = this.threads.filter((item) => (item.last_reply_at ?? '') < before);
        return {
          threads: fitting.slice(0, limit),
          unread_total: this.threads.reduce((sum, item) => sum + item.unread_count, 0),
          has_more: fitting.length > limit,
        };
      },
      markAllThreadsRead: () => 0,
      renameLabel: (_label: string, to: string) => ({ label: to }),
      listContextUnread: () => [],
      openDm: (agentId: string) =>
        channel(`dm-${agentId}`, {
          kind: 'dm',
          members: [
            { type: 'user', id: ME },
            { type: 'agent', id: agentId },
          ],
        }),
      answerQuestion: (_question: string, reply: object) => ({ answer: { ...reply, message_id: 'answer' } }),
      markDeviceFileSaved: () => undefined,
    };
  }

  /** Returns a page of messages. Like those of the real service, it also contains thread replies. */
  private page(
    channelId: string,
    { before, after, around, limit = 50, thread_root_id }: MessagePage,
  ): Message[] {
    const all = this.messages.filter(
      (message) =>
        message.channel_id === channelId &&
        (!thread_root_id || message.id === thread_root_id || message.thread_root_id === thread_root_id),
    );
    if (around) {
      const index = all.findIndex((message) => message.id === around);
      if (index < 0) throw new ApiError(404, 'Message not found');
      // Takes up to `limit` messages on either side: with limit 2 and index 5, indexes 3 to 7. A
      // negative start would make `slice` count from the end, hence the 0.
      return all.slice(Math.max(0, index - limit), index + limit + 1);
    }
    // `after` takes the oldest messages that follow, `before` or no cursor the newest that remain,
    // so either page adjoins its cursor without including it. ISO times of equal length compare
    // correctly as text.
    if (after) return all.filter((message) => message.created_at > after).slice(0, limit);
    return all.filter((message) => !before || message.created_at < before).slice(-limit);
  }
}

/** Returns the client of a new `TestService`, extended by the requests of a session start. */
export function clientForSession(): ApiClient {
  // The constructor installs its client globally, where `getApi` then finds it. The functions
  // assigned below bypass `request`, so `listOrgs` is no longer recorded or held, and `connect`
  // never reports a connection state.
  new TestService();
  return Object.assign(getApi()!, {
    send: () => {},
    setContext: () => {},
    contextHeaderValue: () => undefined,
    connect: () => () => {},
    listOrgs: async () => [],
    claudeStatus: async () => null,
    codexStatus: async () => null,
    getEmailStatus: async () => ({ verified: true, email: 'mira@example.com', resend_available_at: null }),
  });
}
