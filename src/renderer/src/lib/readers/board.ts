/*
 * Checks the cards and stations of a board. Cards carry needs and a place, stations carry messages
 * and their last author. An entry of a nested list that has no usable id is dropped alone, while
 * the card or station around it stays.
 */
import type { BoardCard, BoardNeed, BoardState, BoardStation } from '@/lib/records/board';
import { flag, id, list, number, oneOf, or, orNull, record, text, time } from './reader';

/**
 * An unknown state counts as `waiting`. In `stored_state`, null stays null, but an unknown text
 * becomes `waiting` there too.
 */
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

/**
 * A `place` that isn't a record is replaced by one with an empty kind and no channel, so `place`
 * can be read without a null check.
 */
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

const readStationMessage = record<BoardStation['messages'][number]>(
  {
    id,
    author_type: text,
    author_id: orNull(id),
    author_name: orNull(text),
    content: text,
    created_at: orNull(time),
  },
  {},
);

/**
 * Four ids are required: if the station's own, its channel's or that of its first or last message
 * is unusable, the whole station is dropped.
 */
export const readBoardStation = record<BoardStation>(
  {
    id,
    channel_id: id,
    channel_kind: or(oneOf('channel', 'dm'), 'channel'),
    channel_name: orNull(text),
    thread_root_id: orNull(id),
    first_message_id: id,
    last_message_id: id,
    agent_ids: list(id),
    last_author: or(
      record<BoardStation['last_author']>({ type: text, id: orNull(id), name: orNull(text) }, {}),
      { type: 'system', id: null, name: null },
    ),
    last_text: text,
    last_at: orNull(time),
    count: number,
    messages: list(readStationMessage),
  },
  {},
);
