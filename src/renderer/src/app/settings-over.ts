import { lastingFocus } from 'bolm-ui/return-focus';
import { useCallback, useEffect, useRef, useState } from 'react';
import { markVisibleChannelRead } from '@/store/conversations/channels';
import { settingsLeft, settingsRestored } from '@/store/session/settings';
import { counters, getState, useStore } from '@/store/state';
import { onOpenSettings } from '@/ui/window-events';
import { focusCurrentView } from './focus-current-view';

/** Returns how long the settings fade out before they are removed, in ms. */
const leaveMs = () => (matchMedia('(prefers-reduced-motion: reduce)').matches ? 120 : 240);

interface Opening {
  section: string | null;
  /** Increases with each opening, so that new settings don't reuse the component that is still fading out. */
  n: number;
  leaving: boolean;
}

/** Opens and closes the settings over the workspace, which gets the focus back when they begin to fade out. */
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

  // If the last session ended while the settings were open, the store still says that they are open.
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
    // A view that was opened in the meantime may already have the focus.
    if (!inWork() && place === counters.navSeq) element?.focus({ preventScroll: true });
    if (!inWork()) focusCurrentView();
    markVisibleChannelRead();
    const timer = setTimeout(() => setSettings((now) => (now === settings ? null : now)), leaveMs());
    return () => clearTimeout(timer);
  }, [settings]);

  return { settings, open, close };
}
