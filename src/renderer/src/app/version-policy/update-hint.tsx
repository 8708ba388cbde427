import { useEffect, useRef } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getBridge } from '@/store/state';
import { useClientPolicy } from './policy-store';
import { updatesItself, useUpdaterState } from './updater';

const HINT_KEY = 'bolm.updateHint';

interface UpdateHint {
  version: string;
  /** The local date on which the page last reacted to the recommendation of this version, YYYY-MM-DD. */
  day: string;
}

export function localDayKey(now: Date): string {
  const pad = (part: number) => String(part).padStart(2, '0');
  return `${now.getFullYear()}-${pad(now.getMonth() + 1)}-${pad(now.getDate())}`;
}

function readUpdateHint(): UpdateHint | null {
  try {
    const { version, day } = JSON.parse(readStored(HINT_KEY) ?? 'null') ?? {};
    return typeof version === 'string' && typeof day === 'string' ? { version, day } : null;
  } catch {
    return null;
  }
}

export const shouldHintUpdate = (stored: UpdateHint | null, version: string | null, now: Date): boolean =>
  Boolean(version) && (stored?.version !== version || stored?.day !== localDayKey(now));

/** Checks for updates once a day while the service recommends a newer version. The update banner shows the result. */
export function UpdateHintWatcher() {
  const { verdict, policy } = useClientPolicy();
  const updater = useUpdaterState();
  const known = updater !== null || !getBridge()?.update;
  // A ref, so that a new status doesn't run the effect again. The check itself changes the status.
  const status = useRef(updater?.status);
  status.current = updater?.status;

  useEffect(() => {
    const version = policy?.recommended;
    const now = new Date();
    if (verdict !== 'hint' || !version || !known || !shouldHintUpdate(readUpdateHint(), version, now)) return;
    writeStored(HINT_KEY, JSON.stringify({ version, day: localDayKey(now) } satisfies UpdateHint));
    const busy = status.current === 'ready' || status.current === 'downloading';
    if (updatesItself() && !busy) void getBridge()?.update?.check();
  }, [verdict, policy, known]);

  return null;
}
