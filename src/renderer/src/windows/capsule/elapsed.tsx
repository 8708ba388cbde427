import { useEffect, useState } from 'react';
import type { OverlayLang } from '../i18n-overlay';
import { islandElapsed } from '../island/times';

const SECONDS_SHOWN_MS = 600_000;

/** Returns the elapsed time. It renders again only when the text changes: after ten minutes, once a minute. */
export function useElapsed(startedAt: number, lang: OverlayLang): string {
  const [now, setNow] = useState(Date.now);
  const passed = Math.max(0, now - startedAt);
  useEffect(() => {
    const step = passed < SECONDS_SHOWN_MS ? 1000 : 60_000;
    const timer = setTimeout(() => setNow(Date.now()), step - (passed % step) + 5);
    return () => clearTimeout(timer);
  }, [passed]);
  return islandElapsed(passed, lang);
}
