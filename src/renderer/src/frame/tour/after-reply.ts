import { isRecord, isText } from 'bolm-ui/fields';
import { readStored, writeStored } from '@/lib/page-storage';
import { getState } from '@/store/state';
import { startTour } from '@/ui/window-events';

/** Stores which answer the tour waits for. In the session storage, so that the wait continues after a reload. */
const STORAGE_KEY = 'bolm.tourAfterReply';
const LONGEST_MS = 180_000;
const CHECK_MS = 1000;
const READ_MS = 1200;

interface Awaited {
  channelId: string;
  agentId: string;
  until: number;
}

let timer: ReturnType<typeof setTimeout> | undefined;

function readAwaited(): Awaited | null {
  try {
    const stored: unknown = JSON.parse(readStored(STORAGE_KEY, 'sessionStorage') ?? 'null');
    const fits = isRecord(stored) && isText(stored.channelId) && isText(stored.agentId);
    return fits && typeof stored.until === 'number' ? (stored as unknown as Awaited) : null;
  } catch {
    return null;
  }
}

const hasAnswered = ({ channelId, agentId }: Awaited): boolean =>
  getState().lists[channelId]?.items.some(({ author }) => author.type === 'agent' && author.id === agentId) ??
  false;

function end(): void {
  writeStored(STORAGE_KEY, null, 'sessionStorage');
  startTour();
}

function check(awaited: Awaited): void {
  clearTimeout(timer);
  if (hasAnswered(awaited)) timer = setTimeout(end, READ_MS);
  else if (Date.now() >= awaited.until) end();
  else timer = setTimeout(check, CHECK_MS, awaited);
}

/** Starts the tour shortly after the agent's first answer in the channel, or after three minutes without one. */
export function startTourAfterReply(channelId: string, agentId: string): void {
  const awaited = { channelId, agentId, until: Date.now() + LONGEST_MS };
  writeStored(STORAGE_KEY, JSON.stringify(awaited), 'sessionStorage');
  check(awaited);
}

/** Continues the wait after a reload. Returns false if there was none. */
export function resumeTourAfterReply(): boolean {
  const awaited = readAwaited();
  if (awaited) check(awaited);
  return awaited !== null;
}
