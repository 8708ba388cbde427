/*
 * Lists the board's cards and lets people refresh, move and merge them or read their history.
 * Routes with a card in the path get its row from `cardOf`, which answers 404 for cards outside
 * the person's current context. Changes then go through `board.change`.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { get, post, type Route } from '../http/route';

function cardOf(call: Call, id = call.param('card')) {
  const row = call.service.board.rows.get(id);
  if (!row || !call.world.isHome(row.home, call.user.id, call.org)) throw notFound('Card not found');
  return row;
}

const target = z.object({
  card_id: z.string().optional(),
  channel_id: z.string().optional(),
  thread_root_id: z.string().nullish(),
  event_session_id: z.string().optional(),
});

export const boardRoutes: Route[] = [
  get('/bolm/board', (call) => ({ cards: call.service.board.cards(call.user.id, call.org) })),
  post('/bolm/board/refresh', (call) => {
    const asked = call.body(target);
    // Takes the first visible card that matches by id, by event session, or by channel and thread
    // together. Without a match, the response has a null `card_id` instead of an error.
    const row = call.service.board
      .cards(call.user.id, call.org)
      .find(
        ({ id, place }) =>
          id === asked.card_id ||
          (asked.event_session_id && place.event_session_id === asked.event_session_id) ||
          (asked.channel_id &&
            place.channel_id === asked.channel_id &&
            place.thread_root_id === asked.thread_root_id),
      );
    if (row) call.service.board.change(cardOf(call, row.id), { updated_by: 'refresh', stale: false });
    return { card_id: row?.id ?? null };
  }),
  get('/bolm/board/:card/history', (call) => ({ stations: call.service.board.history(cardOf(call)) })),
  post('/bolm/board/:card/state', (call) => {
    const { state } = call.body(z.object({ state: z.enum(['waiting', 'working', 'done']) }));
    // Only 'done' also clears `running`. The other states leave it untouched.
    const running = state === 'done' ? { running: false } : {};
    call.service.board.change(cardOf(call), { stored_state: state, updated_by: 'user', ...running });
  }),
  post('/bolm/board/:card/merge', (call) => {
    const { into } = call.body(z.object({ into: z.string().nullable() }));
    // Called only for its check: the target must exist and be visible. Null skips this and clears
    // `into`.
    if (into !== null) cardOf(call, into);
    call.service.board.change(cardOf(call), { into });
  }),
];
