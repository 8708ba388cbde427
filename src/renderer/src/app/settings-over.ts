import { lastingFocus } from 'bolm-ui/return-focus';
import { useCallback, useEffect, useRef, useState } from 'react';
import { readVisibleChannel } from '@/store/channels';
import { settingsLeft, settingsRestored } from '@/store/settings';
import { counters, getState, useStore } from '@/store/state';
import { onOpenSettings } from '@/ui/window-events';
import { focusWork } from './focus-work';

/** The longest that their fading out takes. */
const leaveMs = () => (matchMedia('(prefers-reduced-motion: reduce)').matches ? 120 : 240);

interface Opening {
  section: string | null;
  /** Grows with each opening, so that a new one doesn't take over what is just fading out. */
  n: number;
  leaving: boolean;
}

/** The settings lie over the workspace. Once they begin to leave, the workspace has the focus and the keys again. */
export function useSettingsOver() {
  const [settings, setSettings] = useState<Opening | null>(null);
  const before = useRef<{ element: HTMLElement | null; place: number }>({ element: null, place: -1 });
  const restore = useStore((state) => state.settingsRestore);

  const open = useCallback((section: string | null = null) => {
    if (getState().settingsOpen === null) {
      before.current = { element: lastingFocus(), place: counters.navSeq };
    }
    setSettings((now) => {
      if (now && !now.leaving) return now;
      return { section, n: (now?.n ?? 0) + 1, leaving: false };
    });
  }, []);
  const close = useCallback(() => {
    settingsLeft();
    setSettings((now) => now && { ...now, leaving: true });
  }, []);

  // A session that ended under open settings leaves none behind.
  useEffect(settingsLeft, []);
  useEffect(() => onOpenSettings(open), [open]);
  useEffect(() => {
    if (!restore) return;
    settingsRestored();
    open(restore);
  }, [restore, open]);

  useEffect(() => {
    if (!settings?.leaving) return;
    const inWork = () => document.activeElement?.closest('.shell');
    const { element, place } = before.current;
    // A place that was opened meanwhile may have taken the focus already.
    if (!inWork() && place === counters.navSeq) element?.focus({ preventScroll: true });
    if (!inWork()) focusWork();
    readVisibleChannel();
    const timer = setTimeout(() => setSettings((now) => (now === settings ? null : now)), leaveMs());
    return () => clearTimeout(timer);
  }, [settings]);

  return { settings, open, close };
}
