import { useSyncExternalStore } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';

const KEY = 'bolm.dictation.autoSend';
const CHANGED = 'bolm-dictation-prefs';

/** Returns whether a dictated message is sent automatically. The setting applies only to this device. */
export const getDictationAutoSend = (): boolean => readStored(KEY) === '1';

export function setDictationAutoSend(on: boolean): void {
  writeStored(KEY, on ? '1' : null);
  window.dispatchEvent(new Event(CHANGED));
}

export const useDictationAutoSend = (): boolean =>
  useSyncExternalStore((changed) => {
    window.addEventListener(CHANGED, changed);
    return () => window.removeEventListener(CHANGED, changed);
  }, getDictationAutoSend);
