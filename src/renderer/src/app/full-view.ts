/*
 * Holds which view covers the workspace and opens the settings on a window event, a stored request
 * or a shortcut. The state belongs to the hook, so its caller shows and closes the view with the
 * returned pair.
 */
import { useEffect, useState } from 'react';
import { openNewAgent } from '@/store/panels';
import { getState, setState, useStore } from '@/store/state';
import { onOpenSettings } from '@/ui/window-events';

/** What lies over the whole workspace. */
export type FullView = { kind: 'settings'; section?: string } | { kind: 'channel' } | null;

export function useFullView() {
  const [view, setView] = useState<FullView>(null);
  const restore = useStore((state) => state.settingsRestore);

  useEffect(() => onOpenSettings((section) => setView({ kind: 'settings', section })), []);

  useEffect(() => {
    if (!restore) return;
    // Cleared so that the request counts once. A view that is already open stays, and the request
    // is then dropped.
    setState({ settingsRestore: null });
    setView((open) => open ?? { kind: 'settings', section: restore });
  }, [restore]);

  useEffect(() => {
    if (view?.kind !== 'settings' && getState().settingsOpen !== null) setState({ settingsOpen: null });
  }, [view]);

  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey)) return;
      if (event.key === ',') {
        event.preventDefault();
        // Replaces whatever view is open, and names no section even if the settings were open at
        // one.
        setView({ kind: 'settings' });
      } else if (event.shiftKey && !event.altKey && event.key.toLowerCase() === 'n') {
        event.preventDefault();
        openNewAgent();
      }
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);

  return [view, setView] as const;
}
