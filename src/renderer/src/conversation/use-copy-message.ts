/*
 * Copies text to the clipboard and reports success through `copied`, which turns itself off after
 * 1.4 seconds; a failure shows a toast and leaves `copied` as it was.
 */
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';

const COPIED_MS = 1400;

export function useCopyMessage() {
  const [copied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const copy = async (text: string) => {
    try {
      await navigator.clipboard.writeText(text);
    } catch {
      showToast({ title: translate('d1.copyFailed'), tone: 'error' });
      return;
    }
    setCopied(true);
    // Without this, the timer of an earlier copy would end the new confirmation too soon.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), COPIED_MS);
  };
  return { copied, copy: (text: string) => void copy(text) };
}
