import { clockAhead, setClockAhead } from '@shared/service-clock';
import { net } from 'electron';
import { sendTo } from '../ipc/windows';
import { API_URL } from './addresses';

const LOOK_MS = 10_000;
const TIMEOUT_MS = 8000;
/** The `Date` header of a response has only whole seconds. */
const SECOND_MS = 1000;

/** Returns the smallest clock difference that a response proves, so that a slow one doesn't change a correct clock. */
export function aheadBy(headers: Headers, askedAt: number, heardAt: number): number | null {
  // A cache keeps the original date, and adds its age in seconds.
  const served = Date.parse(headers.get('date') ?? '') + (Number(headers.get('age')) || 0) * 1000;
  if (Number.isNaN(served)) return null;
  return Math.max(askedAt - served - SECOND_MS, Math.min(heardAt - served, 0));
}

async function askTime(): Promise<number> {
  const askedAt = Date.now();
  const response = await net.fetch(`${API_URL}/public/bolm/client-policy`, {
    credentials: 'omit',
    headers: { 'Cache-Control': 'no-cache' },
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  void response.body?.cancel();
  // Without a date, the known difference stays. A retry wouldn't get a date either.
  return aheadBy(response.headers, askedAt, Date.now()) ?? clockAhead();
}

/**
 * Compares the clock with that of the service at the start, and again after the computer slept or its clock was set.
 * The main page can't do this itself, because browsers hide the `Date` header from it.
 */
export function followServiceClock(): void {
  let expected = 0;
  const look = async () => {
    const now = Date.now();
    const isSteady = Math.abs(now - expected) < SECOND_MS;
    expected = now + LOOK_MS;
    if (isSteady) return;
    const ahead = await askTime().catch(() => null);
    if (ahead === null) expected = 0;
    else if (ahead !== clockAhead()) {
      setClockAhead(ahead);
      sendTo('main', 'bolm:clock-ahead', ahead);
    }
  };
  setInterval(look, LOOK_MS);
  void look();
}
