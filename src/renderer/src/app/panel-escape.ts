import { useEffect } from 'react';
import { isDictating } from '@/lib/writing';
import { closePanel, currentPanel, panelBack } from '@/store/panels';
import { getState } from '@/store/state';
import { isFreeEscape } from '@/ui/free-escape';

/** Returns a function that closes the open panel. The agent column handles Escape itself: it may have unsaved edits. */
function closable(): (() => void) | null {
  const state = getState();
  if (state.agentCol) return null;
  return currentPanel(state) && (() => void (panelBack() || closePanel()));
}

export function usePanelEscape(covered: boolean): void {
  useEffect(() => {
    if (covered) return;
    const onKeyDown = (event: KeyboardEvent) => {
      const close = isFreeEscape(event) && !isDictating() && closable();
      if (!close) return;
      event.preventDefault();
      close();
    };
    window.addEventListener('keydown', onKeyDown, true);
    return () => window.removeEventListener('keydown', onKeyDown, true);
  }, [covered]);
}
