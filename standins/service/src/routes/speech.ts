/*
 * Answers the requests for transcribing files, choosing a voice or an agent, keeping a call going
 * and turning text into audio. Starting a call hands out an id, and the heartbeat and delete
 * routes find that call again through callOf. The handlers keep nothing between requests: calls
 * and spoken texts are held by call.service.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';
import { babble } from '../speech/babble';

const VOICES = ['alma', 'bela', 'caro', 'dario', 'emil', 'fenja', 'gustav', 'hedda'];

const place = z.object({
  kind: z.enum(['dm', 'channel', 'thread']),
  channel_id: z.string(),
  thread_root_id: z.string().optional(),
});

function callOf(call: Call) {
  // Another user's call gets the same 404 as an unknown id, so the response doesn't reveal that it
  // exists.
  const found = call.service.calls.all.find(({ id }) => id === call.param('call'));
  if (!found || found.userId !== call.user.id) throw notFound('Call not found');
  // Only 'taken' is refused here. A call that is already 'ended' is still found, so deleting it
  // twice succeeds.
  if (found.over === 'taken') throw new ServiceError(409, 'taken_over', 'The call goes on elsewhere');
  return found;
}

/** Routes for speech recognition, speech output and calls. Live recognition has its own socket. */
export const speechRoutes: Route[] = [
  get('/bolm/transcribe', (call) => call.service.speech.offers),
  post('/bolm/transcribe', (call) => {
    const text = call.service.speech.hearFile(call.raw, call.lang);
    if (text === null)
      throw new ServiceError(415, 'bad_audio', 'Only WAV with 16 kHz, 16 bit and one channel');
    return { text };
  }),
  post('/bolm/voice/target', (call) => {
    const { text } = call.body(z.object({ text: z.string(), device_id: z.string().optional() }));
    const agents = call.world.agentsOf(call.user.id, call.org).filter(({ is_active }) => is_active);
    // The first active agent whose name occurs in the text wins, with case taken into account.
    // With Mia and Tom, "ask Tom" picks Tom, and a text without a name picks Mia.
    const fits = agents.find(({ name }) => text.includes(name)) ?? agents[0];
    if (!fits) throw new ServiceError(404, 'no_agent', 'There is no agent here.');
    return { agent_id: fits.id, name: fits.name };
  }),
  get('/bolm/voice/catalog', () => ({
    voices: VOICES.map((id) => ({ id, name: id.charAt(0).toUpperCase() + id.slice(1) })),
    languages: [
      { code: 'de', name: 'Deutsch' },
      { code: 'en', name: 'English' },
    ],
  })),
  post('/bolm/voice/call', (call) => {
    const asked = call.body(z.object({ place, device_id: z.string().optional() }));
    const { calls } = call.service;
    const started = calls.start({
      userId: call.user.id,
      place: asked.place,
      deviceId: asked.device_id ?? null,
    });
    return { call_id: started.id };
  }),
  post('/bolm/voice/call/:call/heartbeat', (call) => {
    callOf(call).heartbeats += 1;
  }),
  del('/bolm/voice/call/:call', (call) => {
    callOf(call).over = 'ended';
  }),
  post('/llm/tts', (call) => {
    const { text, voice } = call.body(z.object({ text: z.string(), voice: z.string().optional() }));
    call.service.speech.spoken.push({ text, voice });
    // The position in VOICES shapes the sound, so reordering that list changes existing voices:
    // alma gives 110, hedda 110 + 18 * 7 = 236.
    return new Reply(200, babble(text, 110 + 18 * VOICES.indexOf(voice ?? 'alma')), 'audio/wav');
  }),
];
