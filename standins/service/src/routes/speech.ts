import { z } from 'zod';
import { ServiceError } from '../http/errors';
import { Reply } from '../http/reply';
import { get, post, type Route } from '../http/route';
import { babble } from '../speech/babble';

const VOICES = ['alma', 'bela', 'caro', 'dario', 'emil', 'fenja', 'gustav', 'hedda'];

/** Speech to text and back; the live stream is a socket of its own. */
export const speechRoutes: Route[] = [
  get('/bolm/transcribe', (call) => call.service.speech.offers),
  post('/bolm/transcribe', (call) => {
    const text = call.service.speech.hearFile(call.raw, call.lang);
    if (text === null)
      throw new ServiceError(415, 'bad_audio', 'Only WAV with 16 kHz, 16 bit and one channel');
    return { text };
  }),
  get('/bolm/voice/catalog', () => ({
    voices: VOICES.map((id) => ({ id, name: id.charAt(0).toUpperCase() + id.slice(1) })),
    languages: [
      { code: 'de', name: 'Deutsch' },
      { code: 'en', name: 'English' },
    ],
  })),
  post('/llm/tts', (call) => {
    const { text, voice } = call.body(z.object({ text: z.string(), voice: z.string().optional() }));
    return new Reply(200, babble(text, 110 + 18 * VOICES.indexOf(voice ?? 'alma')), 'audio/wav');
  }),
];
