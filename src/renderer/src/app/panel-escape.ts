import { useEffect } from 'react';
import { isBuilt } from '@/store/main-views';
import { closeAgentColumn, closePanel, currentPanel, panelBack } from '@/store/panels';
import { getState } from '@/store/state';

const LAYERS = '[role=dialog],[role=alertdialog],[role=menu],[role=listbox],.bw-dialog,.bw-popover';
const DICTATING = '.composer[data-dictating]';

function holdsText(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  return target instanceof HTMLElement && target.isContentEditable && target.textContent?.trim() !== '';
}

/** What Escape closes here: an agent's own page has unsaved texts to ask about and sees to it itself. */
function closable(): (() => void) | null {
  const state = getState();
  if (state.agentCol) return isBuilt('agent') ? null : closeAgentColumn;
  return currentPanel(state) && (() => void (panelBack() || closePanel()));
}

/** Escape closes the side panel only when nothing nearer to the person could mean it. */
function meansPanel(event: KeyboardEvent): boolean {
  return (
    event.key === 'Escape' &&
    !(event.metaKey || event.ctrlKey || event.altKey) &&
    !event.defaultPrevented &&
    !event.isComposing &&
    !document.querySelector(`${LAYERS},${DICTATING}`) &&
    !holdsText(event.target)
  );
}

export function usePanelEscape(covered: boolean): void {
  useEffect(() => {
    if (covered) return;
    const hear = (event: KeyboardEvent) => {
      const close = meansPanel(event) && closable();
      if (!close) return;
      event.preventDefault();
      close();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [covered]);
}
