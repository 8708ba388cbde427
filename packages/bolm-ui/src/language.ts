/*
 * Keeps one language for the whole kit, German at first. A change through `setKitLanguage`
 * re-renders the components that use the hook; an equal value notifies nobody.
 */
import { useSyncExternalStore } from 'react';
import { Listeners } from './listeners';

export type KitLanguage = 'de' | 'en';

let language: KitLanguage = 'de';
const listeners = new Listeners('language');

export const kitLanguage = (): KitLanguage => language;

export function setKitLanguage(next: KitLanguage): void {
  if (next === language) return;
  language = next;
  listeners.notify();
}

export const useKitLanguage = (): KitLanguage =>
  useSyncExternalStore(listeners.subscribe, kitLanguage, kitLanguage);
