import { closeAreaPanel, openAreaPanel } from '@/store/panels';
import { getState } from '@/store/state';

/** The steps that the person has taken from entry to entry in the side panel, for its back button. */
const steps: { from: string; to: string }[] = [];

export function closeMemoryPanel(): void {
  steps.length = 0;
  closeAreaPanel('memory');
}

/** Closes the panel of an entry that was deleted or accepted, unless it shows another entry by now. */
export function closeEntryPanel(nodeId: string): void {
  if (getState().areaPanel === `memory:${nodeId}`) closeMemoryPanel();
}

export function openNearEntry(from: string, to: string): void {
  steps.push({ from, to });
  openAreaPanel('memory', to);
}

/** Returns the entry from which the current one was opened. If there is none, returns null and deletes all steps. */
export function stepBefore(current: string): string | null {
  const last = steps.at(-1);
  if (last?.to === current) return last.from;
  steps.length = 0;
  return null;
}

export function goBack(): void {
  const step = steps.pop();
  if (step) openAreaPanel('memory', step.from);
}
