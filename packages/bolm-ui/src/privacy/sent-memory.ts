/*
 * Keeps the replaced details of up to 200 sent texts in module state, and tells the components
 * that read them about changes.
 */
import { useSyncExternalStore } from 'react';
import { Listeners } from '../listeners';
import type { PseudonymSpan } from './spans';

const MAX_TEXTS = 200;
/**
 * One shared array: `useSyncExternalStore` would render again and again if each snapshot were a
 * new one.
 */
const NONE: readonly PseudonymSpan[] = [];
const memory = new Map<string, readonly PseudonymSpan[]>();
const listeners = new Listeners('sent pseudonyms');
const keyOf = (org: string, text: string) => `${org}\n${text.trim()}`;

/** The details that were replaced in recently sent texts. Their messages are marked without another request. */
export const sentPseudonymMemory = {
  remember(org: string, text: string, spans: readonly PseudonymSpan[]): void {
    const key = keyOf(org, text);
    // A Map keeps a key's first position, so only deleting it makes a repeated text the newest.
    memory.delete(key);
    memory.set(key, spans);
    const oldest = memory.keys().next().value;
    if (memory.size > MAX_TEXTS && oldest !== undefined) memory.delete(oldest);
    listeners.notify();
  },
  clear(): void {
    memory.clear();
    listeners.notify();
  },
};

export const useSentPseudonyms = (org: string | null, text: string): readonly PseudonymSpan[] =>
  useSyncExternalStore(listeners.subscribe, () => (org && memory.get(keyOf(org, text))) || NONE);
