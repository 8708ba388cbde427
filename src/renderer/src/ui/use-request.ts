import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import { type TextKey, translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';
import { offerCopy } from './offer-copy';

const LONG_ENOUGH_TO_COPY_MS = 20_000;

/** Shows that a request failed, and why. `written` is text that would get lost, which the toast offers to copy. */
export const toastFailure = (title: TextKey | { text: string }, failure: unknown, written?: string): void =>
  showToast({
    title: typeof title === 'string' ? translate(title) : title.text,
    description: errorText(failure),
    tone: 'error',
    failed: toApiError(failure).request,
    ...(written && { action: offerCopy(written), duration: LONG_ENOUGH_TO_COPY_MS }),
  });

/** Runs one request at a time. `busy` is the name of the running one. Each name can have its own error title. */
export function useRequest<Name extends string>(failedKey: TextKey | Record<Name, TextKey>) {
  const [busy, setBusy] = useState<Name | null>(null);
  const run = async (name: Name, request: () => Promise<unknown> | undefined) => {
    if (busy !== null) return;
    setBusy(name);
    try {
      await request();
    } catch (failure) {
      toastFailure(typeof failedKey === 'string' ? failedKey : failedKey[name], failure);
    } finally {
      setBusy(null);
    }
  };
  return { busy, run };
}
