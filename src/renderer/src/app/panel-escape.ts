import { useEffect } from 'react';
import { isDictating } from '@/lib/writing';
import { closePanel, currentPanel, panelBack } from '@/store/panels';
import { getState } from '@/store/state';
import { isFreeEscape } from '@/ui/free-escape';

/** What Escape closes here. The agent column has unsaved texts to ask about and sees to it itself. */
function closable(): (() => void) | null {
  const state = getState();
  if (state.agentCol) return null;
  return currentPanel(state) && (() => void (panelBack() || closePanel()));
}

export function usePanelEscape(covered: boolean): void {
  useEffect(() => {
    if (covered) return;
    const hear = (event: KeyboardEvent) => {
      const close = isFreeEscape(event) && !isDictating() && closable();
      if (!close) return;
      event.preventDefault();
      close();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [covered]);
}
