import { useSyncExternalStore } from 'react';

const OPEN = 'bolm-open-screen';

/** Asks the page to show an agent's own screen. */
export const openScreen = (agentId: string): void => {
  window.dispatchEvent(new CustomEvent(OPEN, { detail: agentId }));
};

export function onOpenScreen(handler: (agentId: string) => void): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<string>).detail);
  window.addEventListener(OPEN, listener);
  return () => window.removeEventListener(OPEN, listener);
}

/** Set for good once the service has said that it knows no such screens: nothing offers them any more. */
let missing = false;
const listeners = new Set<() => void>();

export function markScreenMissing(): void {
  missing = true;
  for (const tell of listeners) tell();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

export const useScreenAvailable = (): boolean => useSyncExternalStore(subscribe, () => !missing);
