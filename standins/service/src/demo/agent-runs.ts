/*
 * Fills the history of two demo agents with finished and failed runs. Every seed is replayed
 * through the same `startRun` and `addStep` functions that are imported from the agents' code,
 * with timestamps in the past, and its final fields are then written over the run. The times are
 * relative to the moment of the call, so the history looks equally recent whenever the demo
 * starts.
 */
import { addStep, startRun } from '../agents/run';
import type { RunRow } from '../world/types';
import type { World } from '../world/world';

interface Seed {
  agent: string;
  hoursAgo: number;
  /**
   * The length of the whole run. The steps are spread evenly over it.
   */
  seconds: number;
  source: string;
  trigger?: Record<string, string>;
  steps?: string[];
  /**
   * Fields applied after the defaults, so a `status` of failed here replaces completed.
   */
  more?: Partial<RunRow>;
}

const mail = (title: string) => ({ title, module_name: 'mail', module_display_name: 'Mail' });

const SEEDS: Seed[] = [
  {
    agent: 'a_nora',
    hoursAgo: 1,
    seconds: 34,
    source: 'mail',
    trigger: mail('Lampe flackert seit gestern'),
    steps: ['Kundin nachschlagen', 'Antwort entwerfen'],
  },
  {
    agent: 'a_nora',
    hoursAgo: 4,
    seconds: 3,
    source: 'mail',
    trigger: mail('Newsletter: Alles neu im Frühling'),
    more: { outcome: 'silent', silent_reason: 'Das war Werbung.' },
  },
  {
    agent: 'a_nora',
    hoursAgo: 22,
    seconds: 12,
    source: 'module_event',
    trigger: {
      title: 'Bestellung 2291 storniert',
      module_name: 'shop',
      module_display_name: 'Ladentheke',
      event_label: 'Bestellung storniert',
      url: 'https://example.com/orders/2291',
    },
    steps: ['Bestellung lesen'],
    more: { status: 'failed', error: 'Die Ladentheke antwortet nicht (Zeitüberschreitung nach 10 s).' },
  },
  {
    agent: 'a_nora',
    hoursAgo: 28,
    seconds: 95,
    source: 'schedule',
    trigger: { title: 'Offene Fragen der Woche zusammenfassen' },
    steps: ['Postfach durchsehen', 'Nach Themen ordnen', 'Zusammenfassung schreiben'],
  },
  {
    agent: 'a_nora',
    hoursAgo: 52,
    seconds: 8,
    source: 'manual',
    trigger: { title: 'Testlauf' },
    more: { status: 'failed', error: 'Interrupted.' },
  },
  {
    agent: 'a_skip',
    hoursAgo: 2,
    seconds: 41,
    source: 'schedule',
    trigger: { title: 'Check tomorrow’s wind and tide' },
    steps: ['Read the forecast', 'Compare with the tide table'],
  },
  {
    agent: 'a_skip',
    hoursAgo: 26,
    seconds: 7,
    source: 'module_event',
    trigger: {
      title: 'Gale warning for Saturday',
      module_name: 'calendar',
      module_display_name: 'Calendar',
      event_label: 'Event changed',
    },
    more: { status: 'failed', error: 'The calendar refused the change.' },
  },
];

/** Adds runs that were started by e-mails, schedules and other events instead of messages. */
export function addAgentRuns(world: World): void {
  for (const { agent, hoursAgo, seconds, source, trigger, steps = [], more } of SEEDS) {
    const start = Date.now() - hoursAgo * 3_600_000;
    // Converts a fraction of the run into a timestamp: 0 is the start and 1 the end.
    const at = (part: number) => new Date(start + part * seconds * 1000).toISOString();
    const run = startRun(world, {
      agentId: agent,
      channelId: null,
      threadRootId: null,
      source,
      at: at(0),
    });
    // Each step fills the first 80 % of its share. With 34 seconds and two steps, they run from 0
    // to 13.6 s and from 17 to 30.6 s. Without steps the loop is skipped, so nothing is divided by
    // zero.
    for (const [n, title] of steps.entries()) {
      const tool = 'module';
      addStep(run, at(n / steps.length), { kind: 'tool_start', tool, title });
      addStep(run, at((n + 0.8) / steps.length), { kind: 'tool_end', tool, ok: true, text: 'ok' });
    }
    // Marked as dismissed, failed runs only appear in the agent's history, not among those to retry.
    Object.assign(run, { status: 'completed', finished_at: at(1), trigger, dismissed: true, ...more });
  }
}
