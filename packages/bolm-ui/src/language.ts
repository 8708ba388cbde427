import { useSyncExternalStore } from 'react';

export type KitLanguage = 'de' | 'en';

let language: KitLanguage = 'de';
const listeners = new Set<() => void>();

export const kitLanguage = (): KitLanguage => language;

export function setKitLanguage(next: KitLanguage): void {
  if (next === language) return;
  language = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const useKitLanguage = (): KitLanguage => useSyncExternalStore(subscribe, kitLanguage, kitLanguage);
