import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';

/** Says that a request of the person failed, and why. */
export const toastFailure = (titleKey: TextKey, failure: unknown): void =>
  showToast({ title: translate(titleKey), description: errorText(failure), tone: 'error' });

/** One request at a time; `busy` names the one under way. Each may have words of its own for its failure. */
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
