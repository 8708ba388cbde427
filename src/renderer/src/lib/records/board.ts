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

/** One thing that a matter waits for from the person. */
export interface BoardNeed {
  id: string;
  agent_id: string | null;
  text: string | null;
  message_id: string | null;
}

export interface BoardCard {
  /** Begins with `need:` when it stands for an open need without a card of its own. */
  id: string;
  title: string;
  summary?: string | null;
  /** One point per line. */
  detail?: string | null;
  /** What is shown; `stored_state` is what the service recorded. */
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

/** One place that a matter passed through. */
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
