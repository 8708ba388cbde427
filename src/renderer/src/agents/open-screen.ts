import { useSyncExternalStore } from 'react';

const OPEN = 'bolm-open-screen';

/** Opens the dialog with an agent's cloud screen. */
export const openScreen = (agentId: string): void => {
  window.dispatchEvent(new CustomEvent(OPEN, { detail: agentId }));
};

export function onOpenScreen(handler: (agentId: string) => void): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<string>).detail);
  window.addEventListener(OPEN, listener);
  return () => window.removeEventListener(OPEN, listener);
}

/** Whether the service doesn't support cloud screens. Once set, the page no longer offers them. */
let missing = false;
const listeners = new Set<() => void>();

export function markScreenMissing(): void {
  missing = true;
  for (const listener of listeners) listener();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

export const useScreenAvailable = (): boolean => useSyncExternalStore(subscribe, () => !missing);
