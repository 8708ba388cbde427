import { z } from 'zod';
import { tone } from '../demo/files/wav';
import type { Call } from '../http/call';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);

const VOICES = ['alma', 'bela', 'caro', 'dario', 'emil', 'fenja', 'gustav', 'hedda'];

/** What the pages of one agent ask for. */
export const agentPageRoutes: Route[] = [
  get('/agents/:agent/instructions/versions', (call) => ({
    versions: call.service.instructions.of(agentOf(call).id),
  })),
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
