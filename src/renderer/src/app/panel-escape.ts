import { useEffect } from 'react';
import { closePanel, currentPanel, panelBack } from '@/store/panels';
import { getState } from '@/store/state';

const LAYERS = '[role=dialog],[role=alertdialog],[role=menu],[role=listbox],.bw-dialog,.bw-popover';
const DICTATING = '.composer[data-dictating]';

function holdsText(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  return target instanceof HTMLElement && target.isContentEditable && target.textContent?.trim() !== '';
}

/** Escape closes the side panel only when nothing nearer to the person could mean it. */
function closesPanel(event: KeyboardEvent): boolean {
  return (
    event.key === 'Escape' &&
    !(event.metaKey || event.ctrlKey || event.altKey) &&
    !event.defaultPrevented &&
    !event.isComposing &&
    getState().agentCol === null &&
    currentPanel(getState()) !== null &&
    !document.querySelector(`${LAYERS},${DICTATING}`) &&
    !holdsText(event.target)
  );
}

export function usePanelEscape(covered: boolean): void {
  useEffect(() => {
    if (covered) return;
    const hear = (event: KeyboardEvent) => {
      if (!closesPanel(event)) return;
      event.preventDefault();
      if (!panelBack()) closePanel();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [covered]);
}
