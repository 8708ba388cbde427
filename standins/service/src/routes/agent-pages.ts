import { z } from 'zod';
import { tone } from '../demo/files/wav';
import type { Call } from '../http/call';
import { forbidden, notFound } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);

function orgOf(call: Call, manage = false) {
  const org = call.world.orgs.get(call.param('org'));
  const role = org?.members.get(call.user.id);
  if (!org || !role) throw notFound('Organization not found');
  if (manage && role === 'member') throw forbidden('admin_required', 'Only admins can do that.');
  return org;
}

const VOICES = ['alma', 'bela', 'caro', 'dario', 'emil', 'fenja', 'gustav', 'hedda'];

/** What the pages of one agent ask for. */
export const agentPageRoutes: Route[] = [
  get('/agents/:agent/instructions/versions', (call) => ({
    versions: call.service.instructions.of(agentOf(call).id),
  })),
  get('/orgs/:org/runtime-ack', (call) => call.service.runtimeAcks.view(orgOf(call), call.user)),
  post('/orgs/:org/runtime-ack', (call) => {
    const org = orgOf(call, true);
    const { version } = call.body(z.object({ version: z.unknown() }));
    call.service.runtimeAcks.give(org, call.user, version, call.world.now());
    return call.service.runtimeAcks.view(org, call.user);
  }),
  del('/orgs/:org/runtime-ack', (call) => {
    const org = orgOf(call, true);
    call.service.runtimeAcks.take(org);
    return call.service.runtimeAcks.view(org, call.user);
  }),
  del('/bolm/agents/:agent/screen/profile', (call) => void agentOf(call)),
  get('/bolm/voice/catalog', () => ({
    voices: VOICES.map((id) => ({ id, name: id.charAt(0).toUpperCase() + id.slice(1) })),
    languages: [
      { code: 'de', name: 'Deutsch' },
      { code: 'en', name: 'English' },
    ],
  })),
  post('/llm/tts', (call) => {
    const { voice } = call.body(z.object({ text: z.string(), voice: z.string().optional() }));
    return new Reply(200, tone(180 + 30 * VOICES.indexOf(voice ?? 'alma')), 'audio/wav');
  }),
];
