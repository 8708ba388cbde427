/*
 * Carries out what people do with the buttons on message cards: approvals, tiles, mail drafts,
 * saved files, questions, topics and instruction versions. A card's state is kept in the `meta` of
 * its message, so most handlers find the message, check that nothing was decided yet where that
 * matters, and write the new state with `talk.updateMeta`. Some paths contain the message's own
 * id, while others contain an id inside `meta`, which `findMessage` has to search for.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { post, type Route } from '../http/route';

type Fits = (meta: Record<string, unknown>) => boolean;

/** Finds a message in the current context that the person can see and whose `meta` satisfies `fits`. */
function findMessage(call: Call, fits: Fits) {
  // Goes through the channels in order and returns the first match, so `fits` should test
  // something unique, such as an id. Messages without `meta` are skipped.
  for (const channel of call.world.channelsOf(call.user.id, call.org)) {
    const found = call.world.messages.get(channel.id)?.find((one) => one.meta && fits(one.meta));
    if (found) return found;
  }
  return undefined;
}

/**
 * Like `findMessage`, but answers 404 when nothing matches. Use it where the action makes no sense
 * without its card.
 */
function messageWith(call: Call, fits: Fits) {
  const found = findMessage(call, fits);
  if (!found) throw notFound('This card no longer exists.');
  return found;
}

/**
 * The part of a mail draft that is read here. It comes from `meta` through a cast, so nothing
 * checks its shape at run time.
 */
interface Draft {
  id: string;
  status: string;
}

interface TileButton {
  id: string;
  label: string;
}

/**
 * Builds the routes for sending and discarding, which differ only in the path and the final
 * status.
 */
const draftRoute = (action: 'send' | 'discard', status: 'sent' | 'discarded') =>
  post(`/bolm/mail/drafts/:draft/${action}`, (call) => {
    const id = call.param('draft');
    const message = messageWith(call, (meta) => (meta.mail_draft as Draft | undefined)?.id === id);
    const before = message.meta!.mail_draft as Draft;
    // A draft can be decided once. After 'sent' or 'discarded', both routes answer 409.
    if (before.status !== 'pending') throw new ServiceError(409, 'already_decided', 'Already decided.');
    // The spread keeps the draft's other fields, since the whole object is written back.
    const draft = { ...before, status, decided_at: call.world.now() };
    call.service.talk.updateMeta(message, { mail_draft: draft });
    return { draft };
  });

/** Routes for the buttons on message cards. */
export const cardRoutes: Route[] = [
  post('/bolm/os/approvals/:approval/decide', (call) => {
    const { allow, device } = call.body(z.object({ allow: z.boolean(), device: z.string() }));
    const message = call.world.message(call.param('approval'), call.user.id);
    const asked = message.meta?.user_id;
    // Only the person named in the message may decide. If it names nobody, this check is passed.
    if (asked && asked !== call.user.id) throw new ServiceError(403, 'not_yours', 'Someone else was asked.');
    // A false result means that the approval is no longer open, for example because someone
    // decided it first.
    if (!call.service.approvals.decide(message.id, allow, device)) {
      throw new ServiceError(409, 'already_decided', 'This was decided already.');
    }
  }),
  post('/bolm/tiles/:tile/actions/:action', (call) => {
    const { inputs } = call.body(
      z.object({ inputs: z.record(z.string(), z.unknown()), request_id: z.string() }),
    );
    const message = call.world.message(call.param('tile'), call.user.id);
    const tile = message.meta?.tile as { state: string; rev: number; actions: TileButton[] } | undefined;
    const action = tile?.actions.find((one) => one.id === call.param('action'));
    if (!tile || !action) throw notFound('This tile no longer exists.');
    // Sends the current tile along with the error, so that the client can show what was decided.
    if (tile.state !== 'pending')
      throw new ServiceError(409, 'already_decided', 'Already decided.', { tile });
    // Skips one revision for the 'working' state in the response. From `rev` 4, the stored tile
    // gets 6 and the response carries 5, so a client can tell that the response is the older one.
    const done = { ...tile, state: 'done', rev: tile.rev + 2, result: action.label, values: inputs };
    call.service.talk.updateMeta(message, { tile: done });
    // As in the real service, the response describes the action's start, but arrives after the event about its end.
    return { tile: { ...tile, state: 'working', rev: tile.rev + 1 } };
  }),
  draftRoute('send', 'sent'),
  draftRoute('discard', 'discarded'),
  post('/bolm/device-files/:file/saved', (call) => {
    const saved = call.body(
      z.object({ device: z.string(), device_name: z.string().nullish(), via: z.string() }),
    );
    const message = call.world.message(call.param('file'), call.user.id);
    const file = message.meta?.device_file as { saved?: unknown[] } | undefined;
    if (!file) throw notFound('File not found');
    const entry = { ...saved, at: call.world.now() };
    // Appends to the list, so saving the same file twice leaves two entries.
    call.service.talk.updateMeta(message, {
      device_file: { ...file, saved: [...(file.saved ?? []), entry] },
    });
  }),
  post('/bolm/questions/:question/answer', (call) => {
    // Options alone pass, and so does a text with an empty `option_ids`. Sending both is refused.
    const given = call.body(
      z
        .strictObject({ option_ids: z.array(z.string()), text: z.string().optional() })
        .refine(({ option_ids, text }) => !(option_ids.length && text), 'Either options or a text'),
    );
    const id = call.param('question');
    const asked = (meta: Record<string, unknown>) => meta.question as Record<string, unknown> | undefined;
    const message = messageWith(call, (meta) => asked(meta)?.id === id);
    const question = asked(message.meta!)!;
    // The first answer stands. Later ones get 409.
    if (question.answer) throw new ServiceError(409, 'already_answered', 'Already answered.');
    const answer = { ...given, user_id: call.user.id, message_id: message.id };
    call.service.talk.updateMeta(message, { question: { ...question, answer } });
    return { answer };
  }),
  post('/bolm/topics/:topic/revert', (call) => {
    const message = call.world.message(call.param('topic'), call.user.id);
    call.service.talk.updateMeta(message, { decision: 'reverted' });
    return { ok: true };
  }),
  post('/agents/:agent/instructions/versions/:version/:action', (call) => {
    const agent = call.world.agent(call.param('agent'), call.user.id);
    const version = call.param('version');
    const decided = call.service.instructions.decide(agent, version, call.param('action'));
    // The decision above already counts, so a missing card is no error here. Both ids must match,
    // and the card then takes over the resulting status.
    const message = findMessage(call, (meta) => meta.version_id === version && meta.agent_id === agent.id);
    if (message) call.service.talk.updateMeta(message, { decision: decided.status });
    return decided;
  }),
];
