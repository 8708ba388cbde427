import { closeAreaPanel, openAreaPanel } from '@/store/panels';
import { getState } from '@/store/state';

/** The way through connections that the person has come. */
const steps: { from: string; to: string }[] = [];

export function closeMemoryPanel(): void {
  steps.length = 0;
  closeAreaPanel('memory');
}

/** Once an entry is dealt with. The person may look at another by then. */
export function closeEntryPanel(nodeId: string): void {
  if (getState().areaPanel === `memory:${nodeId}`) closeMemoryPanel();
}

export function openNearEntry(from: string, to: string): void {
  steps.push({ from, to });
  openAreaPanel('memory', to);
}

/** Whoever came another way than through the last step has left that way for good. */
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
