import { clockAhead, setClockAhead } from '@shared/service-clock';
import { net } from 'electron';
import { sendTo } from '../ipc/windows';
import { API_URL } from './addresses';

const LOOK_MS = 10_000;
const TIMEOUT_MS = 8000;
/** The service dates its answers by whole seconds. */
const SECOND_MS = 1000;

/** As little as an answer with this date proves, so that a right clock stays as it is. */
export function aheadBy(headers: Headers, askedAt: number, heardAt: number): number | null {
  // A cache on the way keeps the date and says how many seconds ago that was.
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
  // Who gives no date won't do so ten seconds later either.
  return aheadBy(response.headers, askedAt, Date.now()) ?? clockAhead();
}

/**
 * Asks the service for its time at the start, and again when this computer has slept or its clock was set. The main
 * page can't do so itself: a browser keeps the date of an answer from it.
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
