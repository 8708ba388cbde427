import type { Channel } from './messages';

interface BoardPlace {
  kind: 'event' | 'thread' | (string & {});
  channel_id: string | null;
  channel_kind?: Channel['kind'];
  channel_name?: string | null;
  thread_root_id?: string | null;
  message_id?: string | null;
  event_session_id?: string | null;
  event_module?: string | null;
}

interface StationMessage {
  id: string;
  author_type: string;
  author_id: string | null;
  author_name: string | null;
  content: string;
  created_at: string | null;
}

export type BoardState = 'waiting' | 'working' | 'done';

/** Something that an agent needs from the person before it can continue with a card. */
export interface BoardNeed {
  id: string;
  agent_id: string | null;
  text: string | null;
  message_id: string | null;
}

export interface BoardCard {
  /** Starts with `need:` if the card only represents an open need that has no card of its own. */
  id: string;
  title: string;
  summary?: string | null;
  /** A text with one point per line. */
  detail?: string | null;
  /** The state to show. `stored_state` is the one that the service has stored. */
  state: BoardState;
  stored_state?: BoardState | null;
  running?: boolean;
  stale?: boolean;
  updated_at?: string | null;
  updated_by?: string | null;
  agent_ids: string[];
  needs: BoardNeed[];
  place: BoardPlace;
  merged?: { id: string; title: string }[];
  last_message_at?: string | null;
}

/** A conversation or thread in the history of a card. */
export interface BoardStation {
  id: string;
  channel_id: string;
  channel_kind: Channel['kind'];
  channel_name: string | null;
  thread_root_id: string | null;
  first_message_id: string;
  last_message_id: string;
  agent_ids: string[];
  last_author: { type: string; id: string | null; name: string | null };
  last_text: string;
  last_at: string | null;
  count: number;
  messages: StationMessage[];
}
