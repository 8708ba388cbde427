/*
 * Plants the demo's card seeds as rows on construction, then builds lists and histories from those
 * rows and the world's messages. A row stores only message ids, so messages are looked up again on
 * every call, and answers, new replies and deletions show without any change to the card. The
 * `rows` map holds the state that the methods share, and `change` edits its rows in place. The
 * world needs its channels and messages before a Board is created, because planting searches them.
 */
import { isRecord } from 'bolm-ui/fields';
import type { BoardCard, BoardState, BoardStation } from '@/lib/records/board';
import { boardCards, type CardSeed } from '../demo/board';
import type { Live } from '../live';
import type { Home, Message } from '../world/types';
import type { World } from '../world/world';

/**
 * `stored_state` is the state that was set, while the `state` sent out is derived from it in
 * `view`. `into` holds the id of the card that this one was merged into, or null while it stands
 * alone.
 */
type CardRow = BoardCard & { home: Home; stored_state: BoardState; into: string | null };

const minutesAgo = (n: number) => new Date(Date.now() - n * 60_000).toISOString();
const isAnswered = ({ meta }: Message) => isRecord(meta?.question) && Boolean(meta.question.answer);

/** The board, with a card for each matter that agents work on. */
export class Board {
  readonly rows = new Map<string, CardRow>();

  constructor(
    private readonly world: World,
    private readonly live: Live,
  ) {
    for (const seed of boardCards) this.rows.set(seed.id, this.plant(seed));
  }

  private plant({ id, channel: channelId, at, agents, needs = [], ...seed }: CardSeed): CardRow {
    const channel = this.world.channels.get(channelId)!;
    // Returns the first message in the channel with these opening words, so they must be
    // distinctive enough to skip earlier messages.
    const find = (start: string) =>
      this.world.messages.get(channelId)?.find(({ content }) => content.startsWith(start));
    const root = find(at);
    // A card without its message can't be placed, so construction fails here. A need whose message
    // isn't found only gets a null `message_id`.
    if (!root) throw new Error(`Nothing in ${channelId} begins with “${at}”`);
    // A session takes precedence over a thread when the kind is chosen, but `thread_root_id` is
    // still set if the message also has replies.
    const session = root.meta?.event_session_id;
    const inThread = Boolean(root.reply_count);
    return {
      id,
      title: seed.title,
      summary: seed.summary ?? null,
      detail: seed.detail ?? null,
      state: seed.state,
      stored_state: seed.state,
      running: seed.running ?? false,
      stale: seed.stale ?? false,
      updated_at: minutesAgo(seed.ago),
      updated_by: seed.by ?? 'agent',
      agent_ids: agents.map((slug) => `a_${slug}`),
      needs: needs.map((need, n) => ({
        id: `${id}-${n}`,
        agent_id: `a_${need.agent}`,
        text: need.text,
        message_id: (need.at && find(need.at)?.id) || null,
      })),
      place: {
        kind: session ? 'event' : inThread ? 'thread' : 'channel',
        channel_id: channelId,
        channel_kind: channel.kind,
        channel_name: channel.name,
        thread_root_id: inThread ? root.id : null,
        message_id: root.id,
        event_session_id: typeof session === 'string' ? session : null,
        event_module: session ? String(root.meta?.event_module) : null,
      },
      home: { org_id: channel.org_id, owner_id: channel.owner_id },
      into: null,
    };
  }

  /**
   * In a thread, returns the root and its replies. Elsewhere it returns a short stretch of the
   * channel that begins with the card's message, or nothing if that message was deleted.
   */
  private messagesOf({ place }: BoardCard): Message[] {
    const all = (this.world.messages.get(place.channel_id ?? '') ?? []).filter(({ deleted }) => !deleted);
    const root = place.thread_root_id;
    if (root) return all.filter((one) => one.id === root || one.thread_root_id === root);
    const from = all.findIndex(({ id }) => id === place.message_id);
    // The four messages are cut out before replies are dropped, so fewer can remain: with one
    // reply among them, three.
    return from < 0 ? [] : all.slice(from, from + 4).filter((one) => !one.thread_root_id);
  }

  private view({ home: _home, into: _into, ...card }: CardRow): BoardCard {
    // Needs whose question has been answered are hidden, not removed from the row. A need whose
    // message can't be found stays open.
    const needs = card.needs.filter(({ message_id }) => {
      const message = this.world.messageById.get(message_id ?? '');
      return !message || !isAnswered(message);
    });
    // The carpet card has one need and is waiting. Once its question has an answer, no needs are
    // left and it shows as working, though `stored_state` is still waiting. A waiting card that
    // never had needs keeps waiting.
    const answered = card.needs.length > 0 && needs.length === 0 && card.stored_state === 'waiting';
    const merged = [...this.rows.values()].filter(({ into }) => into === card.id);
    return {
      ...card,
      needs,
      state: answered ? 'working' : card.stored_state,
      merged: merged.map(({ id, title }) => ({ id, title })),
      last_message_at: this.messagesOf(card).at(-1)?.created_at ?? null,
    };
  }

  cards(userId: string, org: string | null): BoardCard[] {
    // ISO timestamps in UTC sort as text in order of time, so the newest card comes first and one
    // without a timestamp last.
    return [...this.rows.values()]
      .filter((row) => row.into === null && this.world.isHome(row.home, userId, org))
      .map((row) => this.view(row))
      .sort((a, b) => (b.updated_at ?? '').localeCompare(a.updated_at ?? ''));
  }

  /** Returns the places in which the matter, and those merged into it, were discussed. */
  history(row: CardRow): BoardStation[] {
    const rows = [row, ...[...this.rows.values()].filter(({ into }) => into === row.id)];
    // Cards that began with the same message, such as the two in `werkstatt`, share a key and give
    // one station instead of two.
    const places = new Map(rows.map((each) => [each.place.thread_root_id ?? each.place.message_id, each]));
    return [...places.values()].flatMap((each): BoardStation[] => {
      const messages = this.messagesOf(each);
      const [first, last] = [messages[0], messages.at(-1)];
      if (!first || !last) return [];
      const { channel_id, channel_kind = 'channel', channel_name = null, thread_root_id = null } = each.place;
      const authors = messages.flatMap(({ author }) =>
        author.type === 'agent' && author.id ? author.id : [],
      );
      return [
        {
          id: `station_${first.id}`,
          channel_id: channel_id!,
          channel_kind,
          channel_name,
          thread_root_id,
          first_message_id: first.id,
          last_message_id: last.id,
          agent_ids: [...new Set(authors)],
          last_author: { ...last.author, name: last.author.name ?? null },
          last_text: last.content,
          last_at: last.created_at,
          count: messages.length,
          messages: messages.map(({ id, author, content, created_at }) => ({
            id,
            author_type: author.type,
            author_id: author.id,
            author_name: author.name ?? null,
            content,
            created_at,
          })),
        },
      ];
    });
  }

  /** Changes a card and notifies everyone who can see it. */
  change(row: CardRow, change: Partial<CardRow>) {
    // The new timestamp comes last and wins over one in `change`. To move a card, set
    // `stored_state`, because `view` ignores the row's `state`.
    Object.assign(row, change, { updated_at: new Date().toISOString() });
    this.live.toHome(row.home, 'board.updated', { card_id: row.id });
  }
}
