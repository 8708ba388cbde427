import type { BoardCard, BoardNeed, BoardState } from '@/store/records';
import { flag, id, list, oneOf, or, orNull, record, text, time } from './reader';

const state = oneOf<BoardState>('waiting', 'working', 'done');

const readNeed = record<BoardNeed>(
  { id, agent_id: orNull(id), text: orNull(text), message_id: orNull(id) },
  {},
);

const readPlace = record<BoardCard['place']>(
  { kind: text, channel_id: orNull(id) },
  {
    channel_kind: oneOf('channel', 'dm'),
    channel_name: orNull(text),
    thread_root_id: orNull(id),
    message_id: orNull(id),
    event_session_id: orNull(id),
    event_module: orNull(text),
  },
);

export const readBoardCard = record<BoardCard>(
  {
    id,
    title: text,
    state,
    agent_ids: list(id),
    needs: list(readNeed),
    place: or(readPlace, { kind: '', channel_id: null }),
  },
  {
    summary: orNull(text),
    detail: orNull(text),
    stored_state: orNull(state),
    running: flag,
    stale: flag,
    updated_at: orNull(time),
    updated_by: orNull(text),
    merged: list(record<{ id: string; title: string }>({ id, title: text }, {})),
    last_message_at: orNull(time),
  },
);
