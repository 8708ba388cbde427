import type { Page } from 'playwright-core';
import { startService } from 'service-standin/service';
import { babble } from 'service-standin/speech/babble';
import type { WebSocket } from 'ws';
import { quietAtEnd } from '@/voice/call/echo-gate';
import { startApp } from '../e2e/app';
import { plugMicrophone } from '../e2e/microphone';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';

declare global {
  interface Window {
    /** The start and end (in ms) of each sound: a question into the microphone, or a sentence that is read aloud. */
    voices: { from: number; to: number }[];
  }
}

const ROUNDS = 15;
/** The pause that ends a question. It is intended, so the results exclude it. */
const PAUSE_MS = 900;
/** The time that the simulated agent takes to answer. The results exclude it. */
const THINKS_MS = 600;
/** The wait after each sound, so that its echo doesn't affect the next question. */
const FADED_MS = 700;
const QUESTION = 'How far are you with it?';
/** The silence at the end of the recorded question. */
const SILENCE_MS = 600;
const ANSWER = 'I have just looked into it. Two pages are left.';

/** Simulates speech recognition that responds immediately, with one word for each chunk that isn't silent. */
function understandAtOnce(socket: WebSocket): void {
  let text = '';
  let words = 0;
  const respond = (type: string) => socket.send(JSON.stringify({ type, text, stable: '' }));
  socket.on('message', (data: Buffer, isBinary) => {
    if (isBinary) {
      if (quietAtEnd(data) === null) return;
      text = `${text} ${++words}`.trim();
      respond('partial');
      return;
    }
    const { type } = JSON.parse(String(data));
    if (type === 'start') respond('ready');
    if (type === 'end') respond('final');
  });
}

const noteVoices = (page: Page) =>
  page.evaluate(() => {
    const { start } = AudioBufferSourceNode.prototype;
    window.voices = [];
    AudioBufferSourceNode.prototype.start = function (...at) {
      const from = performance.now();
      window.voices.push({ from, to: from + (this.buffer?.duration ?? 0) * 1000 });
      start.apply(this, at);
    };
  });

/**
 * Measures how long a person waits in a call of the built application: from the last sound of their question until the
 * service has it, and from the agent's first sentence until it can be heard.
 */
export default async function benchCall(): Promise<void> {
  buildIfNeeded();
  // This pace makes the stand-in's own agents too slow to answer during the measurement.
  const service = await startService({ port: 0, pace: 1000 });
  const app = await startApp({ locale: 'en-GB', service });
  try {
    await signIn(app);
    const page = await app.page(1);
    await page.locator('.sidebar').waitFor();
    await plugMicrophone(page);
    await noteVoices(page);
    service.speech.accept = understandAtOnce;
    await page.locator('.sidebar').getByText('Nora', { exact: true }).first().click();
    await page.getByRole('button', { name: 'Talk to Nora' }).click();

    const { live, talk } = service.service;
    const say = talk.say.bind(talk);
    let asked = 0;
    let answered = 0;
    talk.say = (message) => {
      const said = say(message);
      if (message.meta?.via !== 'voice') return said;
      asked = Date.now();
      setTimeout(() => {
        answered = Date.now();
        live.toChannel(message.channel, 'agent.step', {
          run_id: `answer-${said.id}`,
          seq: 1,
          at: said.created_at,
          agent_id: 'a_nora',
          channel_id: said.channel_id,
          thread_root_id: null,
          kind: 'text',
          text: ANSWER,
        });
      }, THINKS_MS);
      return said;
    };

    const question = Buffer.from(babble(QUESTION, 130)).toString('base64');
    const waits: { toService: number; toEar: number; whole: number }[] = [];
    while (waits.length < ROUNDS) {
      await page.waitForFunction(
        (ms) => window.voices.length > 0 && window.voices.every(({ to }) => performance.now() > to + ms),
        FADED_MS,
      );
      await page.evaluate((wav) => {
        window.voices = [];
        return window.testMicrophone.say(wav);
      }, question);
      await page.waitForFunction(() => window.voices.length > 1);
      const [said, read] = await page.evaluate(() =>
        window.voices.map(({ from, to }) => ({
          from: performance.timeOrigin + from,
          to: performance.timeOrigin + to,
        })),
      );
      const [toService, toEar] = [asked - PAUSE_MS - (said!.to - SILENCE_MS), read!.from - answered];
      waits.push({ toService, toEar, whole: toService + toEar });
    }
    const spread = (part: keyof (typeof waits)[number]) => {
      const times = waits.map((wait) => wait[part]).sort((a, b) => a - b);
      return `${times[ROUNDS >> 1]?.toFixed(0)} ms (${times[0]?.toFixed(0)} to ${times.at(-1)?.toFixed(0)})`;
    };
    console.info(
      'A call, from the last sound of a question to the first sound of the answer, without the pause',
    );
    console.info(
      `that ends the question and the agent's own time: ${spread('whole')}; meant to stay below 150 ms`,
    );
    console.info(`  until the service has the question: ${spread('toService')}`);
    console.info(`  from the agent's first sentence to its sound: ${spread('toEar')}`);
  } finally {
    await app.close();
    await service.close();
  }
}
