import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { post, type Route } from '../http/route';

/** Messages of the caller whose meta fits. */
function messageWith(call: Call, fits: (meta: Record<string, unknown>) => boolean) {
  for (const channel of call.world.channelsOf(call.user.id, call.org)) {
    const found = call.world.messages.get(channel.id)?.find((one) => one.meta && fits(one.meta));
    if (found) return found;
  }
  throw notFound('This card no longer exists.');
}

interface Draft {
  id: string;
  status: string;
}

const draftRoute = (action: 'send' | 'discard', status: 'sent' | 'discarded') =>
  post(`/bolm/mail/drafts/:draft/${action}`, (call) => {
    const id = call.param('draft');
    const message = messageWith(call, (meta) => (meta.mail_draft as Draft | undefined)?.id === id);
    const before = message.meta!.mail_draft as Draft;
    if (before.status !== 'pending') throw new ServiceError(409, 'already_decided', 'Already decided.');
    const draft = { ...before, status, decided_at: call.world.now() };
    call.service.talk.updateMeta(message, { mail_draft: draft });
    return { draft };
  });

/** What the buttons on message cards ask for. */
export const cardRoutes: Route[] = [
  post('/bolm/os/approvals/:approval/decide', (call) => {
    const { allow, device } = call.body(z.object({ allow: z.boolean(), device: z.string() }));
    const message = call.world.message(call.param('approval'), call.user.id);
    const asked = message.meta?.user_id;
    if (asked && asked !== call.user.id) throw new ServiceError(403, 'not_yours', 'Someone else was asked.');
    if (!call.service.approvals.decide(message.id, allow, device)) {
      throw new ServiceError(409, 'already_decided', 'This was decided already.');
    }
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
    call.service.talk.updateMeta(message, {
      device_file: { ...file, saved: [...(file.saved ?? []), entry] },
    });
  }),
  post('/bolm/questions/:question/answer', (call) => {
    const given = call.body(z.object({ option_ids: z.array(z.string()), text: z.string().optional() }));
    const id = call.param('question');
    const asked = (meta: Record<string, unknown>) => meta.question as Record<string, unknown> | undefined;
    const message = messageWith(call, (meta) => asked(meta)?.id === id);
    const question = asked(message.meta!)!;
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
    const decision = { accept: 'accepted', reject: 'rejected', revert: 'reverted' }[call.param('action')];
    if (!decision) throw notFound();
    const version = call.param('version');
    const message = messageWith(call, (meta) => meta.version_id === version && meta.agent_id === agent.id);
    call.service.talk.updateMeta(message, { decision });
    return { instructions: agent.instructions ?? '', status: decision };
  }),
];
