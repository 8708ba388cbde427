import { closeAreaPanel, openAreaPanel } from '@/store/panels';
import { getState } from '@/store/state';

/** The connections that the person has followed from entry to entry, for the way back. */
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

/** Returns the entry from which the current one was opened. If it was opened from elsewhere, clears the way back. */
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
