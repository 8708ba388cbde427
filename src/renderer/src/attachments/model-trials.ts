import { readStored, writeStored } from '@/lib/page-storage';

/** If the page still responds after this time, the model counts as shown. */
const DRAWN_MS = 1500;

/** Returns a model's storage key. It excludes the URL's query, which changes with every sign-in. */
const keyOf = (url: string) => `bolm_model_opening:${url.split('?', 1)[0]}`;

/** Returns whether the page was closed, or hung, the last time it showed this model. */
export const hungLastTime = (url: string): boolean => readStored(keyOf(url)) !== null;

/**
 * Records that a model is being shown. Returns a function that deletes the record shortly afterwards, if the page still
 * responds.
 */
export function startTrial(url: string): () => void {
  writeStored(keyOf(url), '1');
  return () => void setTimeout(() => writeStored(keyOf(url), null), DRAWN_MS);
}
