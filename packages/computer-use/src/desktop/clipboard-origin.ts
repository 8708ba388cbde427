import { powerMonitor } from 'electron';
import { interruption } from '../interruption';
import { runHelper } from './helpers';

/**
 * Whether an agent has put into the clipboard what it holds: its clicks can copy what a page gives it, and so can its
 * commands. Windows tells how often the clipboard has changed, not by whom. Nobody's text is read for this.
 */
let isAgents = false;
/** As last seen. */
let changes: number | undefined;
let seenAt = 0;
let actedAt = 0;
let nextLook: NodeJS.Timeout | undefined;

/** A page has copied by then, mostly. */
const SOON_MS = 2000;
const FRESH_MS = 1000;
/** An agent's command waits for it, also when the helper hangs. */
const LOOK_MS = 2000;
/** Idle time comes in whole seconds. */
const ROUNDED_MS = 1000;

/** Hears of it with every snapshot of the screen. */
export function sawClipboard(now: unknown): void {
  if (typeof now !== 'number') return;
  if (now !== changes) {
    const usedAt = Date.now() - powerMonitor.getSystemIdleTime() * 1000;
    // However long a page takes: as long as nobody else was there, it was for the agent.
    const alone = usedAt <= Math.max(seenAt, actedAt + ROUNDED_MS);
    isAgents = alone || Date.now() - actedAt < SOON_MS + FRESH_MS;
  }
  changes = now;
  seenAt = Date.now();
}

const look = () =>
  runHelper('os-helper', ['snapshot'], LOOK_MS).then(
    (answer) => sawClipboard((answer as { clipboard?: unknown } | null)?.clipboard),
    () => {},
  );

/** Runs what an agent does here, with a look at the clipboard before and soon after. */
export async function asAgent<T>(act: () => Promise<T>): Promise<T> {
  clearTimeout(nextLook);
  if (Date.now() - seenAt > FRESH_MS) await look();
  try {
    return await act();
  } finally {
    actedAt = Date.now();
    nextLook = interruption.exit(() => setTimeout(look, SOON_MS).unref());
  }
}

export const isClipboardAgents = (): boolean => isAgents;
