import { readStored, writeStored } from '@/lib/page-storage';

/** Long enough for the first pictures. A page that hangs by then never gets to tell. */
const DRAWN_MS = 1500;

/** Without what changes from one sign-in to the next. */
const keyOf = (url: string) => `bolm_model_opening:${url.split('?', 1)[0]}`;

/** The page was closed, or hung, while it showed this model the last time. */
export const endedBadly = (url: string): boolean => readStored(keyOf(url)) !== null;

/** Remembers that a model is being shown. Returns what says that it went well. */
export function startTrial(url: string): () => void {
  writeStored(keyOf(url), '1');
  return () => void setTimeout(() => writeStored(keyOf(url), null), DRAWN_MS);
}
