/*
 * Runs the built application for one person in an enlarged organisation and compares its
 * smoothness with and without a stream of service events. For each window size, `measure`
 * alternates both conditions over several rounds. In each of them `scrollAndType` drives the page
 * while `measureLoad` records its work, and the medians are printed. All steps share the service's
 * state: the organisation grows before the sign-in, and each stream is stopped before the quiet
 * half of its round begins.
 */
import type { Page } from 'playwright-core';
import type { RunningService } from 'service-standin/service';
import { startApp } from '../e2e/app';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { measureLoad } from './page-load';

const WINDOWS = [
  // In a small window, the frame rate shows the page's own work. In a large one, painting without a graphics card
  // takes most of the time.
  { width: 400, height: 300 },
  { width: 1440, height: 900 },
];
const ORG = 'org_nordlicht';
const CHANNELS = 500;
const AGENTS = 100;
const EVENTS_A_SECOND = 100;
const SECONDS = 5;
const ROUNDS = 5;
const SETTLED_MS = 10_000;

function growOrganisation({ state }: RunningService): void {
  // The first agent and the first channel are the templates, so the demo data must hold one of
  // each. Cloning gives each copy its own nested objects, so a change to one doesn't reach the
  // others.
  const [agent] = state.agentsOf('u_mira', ORG);
  const [channel] = state.channelsOf('u_mira', ORG);
  // Counting starts at the number that already exists. With 12 agents at the start, the new ones
  // are `a_more12` to `a_more99`.
  for (let n = state.agentsOf('u_mira', ORG).length; n < AGENTS; n += 1) {
    const id = `a_more${n}`;
    state.agents.set(id, { ...structuredClone(agent!), id, slug: `more${n}`, name: `Agent ${n}` });
  }
  for (let n = state.channelsOf('u_mira', ORG).length; n < CHANNELS; n += 1) {
    const id = `more${n}`;
    state.channels.set(id, {
      ...structuredClone(channel!),
      id,
      name: `projekt-${n}`,
      last_message_at: undefined,
    });
  }
}

/** Simulates busy agents, which write messages and report their status. Returns a function that stops them. */
function sendEvents({ state, say, push }: RunningService): () => void {
  const agents = state.agentsOf('u_mira', ORG);
  const channels = state.channelsOf('u_mira', ORG);
  const start = performance.now();
  let sent = 0;
  const timer = setInterval(() => {
    // Follows the clock instead of sending one event per tick, because timers fire late on a busy
    // machine. At 250 ms the loop runs until `sent` is 25, however many ticks were missed.
    for (; sent < ((performance.now() - start) / 1000) * EVENTS_A_SECOND; sent += 1) {
      const agent = agents[sent % agents.length]!;
      // With 500 channels, steps of 7 reach each channel before one repeats, because 7 and 500
      // share no factor.
      const channel = channels[(sent * 7) % channels.length]!;
      const place = { agent_id: agent.id, channel_id: channel.id };
      // Of four events, one is a message, one a typing notice and two are status reports. With 100
      // agents, agent 2 reports `working` at event 2 and `idle` at event 102, so its reports
      // alternate.
      if (sent % 4 === 0)
        say({ channel, author: state.author(agent.id), content: `Schritt ${sent} ist fertig.` });
      else if (sent % 4 === 1) push('agent.typing', place, { org: ORG });
      else push('agent.status', { ...place, state: sent % 8 < 4 ? 'working' : 'idle' }, { org: ORG });
    }
  }, 5);
  return () => clearInterval(timer);
}

/** Scrolls the channel and types into the composer, one step per frame. Returns the frames per second. */
const scrollAndType = (page: Page, seconds: number): Promise<number> =>
  page.evaluate(async (length) => {
    const list = document.querySelector('.chat-scroll')!;
    document.querySelector<HTMLTextAreaElement>('.chat-foot textarea')!.focus();
    const start = performance.now();
    let frames = 0;
    while (performance.now() - start < length * 1000) {
      await new Promise(requestAnimationFrame);
      frames += 1;
      // Frames 1 to 59 scroll up and 60 to 119 scroll down, so the list moves back and forth
      // within a short stretch.
      list.scrollTop += frames % 120 < 60 ? -20 : 20;
      // `execCommand` edits like a person and fires input events. Setting `value` would bypass
      // them.
      if (frames % 6 === 0) document.execCommand('insertText', false, 'a');
    }
    // Empties the composer, so that the next round doesn't start with a longer text.
    document.execCommand('selectAll');
    document.execCommand('delete');
    return frames / length;
  }, seconds);

/**
 * With five rounds this takes index 2. An even count would give the upper of the two middle
 * values.
 */
const middle = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!;

async function measure(service: RunningService, page: Page, size: (typeof WINDOWS)[number]): Promise<void> {
  await page.setViewportSize(size);
  await new Promise((done) => setTimeout(done, SETTLED_MS));
  const measured = { busy: { frames: [], work: [] }, quiet: { frames: [], work: [] } } as Record<
    'busy' | 'quiet',
    { frames: number[]; work: number[] }
  >;
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const kind of ['busy', 'quiet'] as const) {
      const end = kind === 'busy' ? sendEvents(service) : () => {};
      // Both run at the same time and for the same length, so the measured work is that of the
      // scrolling and typing.
      const [frames, { work }] = await Promise.all([
        scrollAndType(page, SECONDS),
        measureLoad(page, SECONDS),
      ]);
      end();
      measured[kind].frames.push(frames);
      measured[kind].work.push(work);
    }
  }
  const summary = ({ frames, work }: { frames: number[]; work: number[] }) =>
    `${middle(frames).toFixed(0)} frames and ${middle(work).toFixed(0)} ms of work`;
  console.info(
    `Scrolling and typing, ${CHANNELS} channels and ${AGENTS} agents, ${size.width} × ${size.height}, each second\n` +
      `  with ${EVENTS_A_SECOND} events ${summary(measured.busy)}, without events ${summary(measured.quiet)}, ${ROUNDS} rounds`,
  );
}

/** Measures whether scrolling and typing stay smooth while a large organisation is busy. */
export default async function benchBursts(): Promise<void> {
  buildIfNeeded();
  const app = await startApp();
  try {
    growOrganisation(app.service);
    await signIn(app);
    const page = await app.page();
    await page.locator('.chat-foot textarea').waitFor();
    for (const size of WINDOWS) await measure(app.service, page, size);
  } finally {
    await app.close();
  }
}
