import { useEffect } from 'react';
import { closePanel, currentPanel, panelBack } from '@/store/panels';
import { getState } from '@/store/state';
import { isFreeEscape } from '@/ui/free-escape';

const DICTATING = '.composer[data-dictating]';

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
      const close = isFreeEscape(event) && !document.querySelector(DICTATING) && closable();
      if (!close) return;
      event.preventDefault();
      close();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [covered]);
}
