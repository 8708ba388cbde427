import { useEffect, useRef, useState } from 'react';

const COPIED_MS = 1400;

/**
 * Copies a text and says for a moment that it did. Without `onFailed` a button just stays as it was, which
 * tells that nothing was copied.
 */
export function useCopied(
  onFailed?: () => void,
  shownMs = COPIED_MS,
): [copied: boolean, copy: (text: string) => void] {
  const [copied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const copy = async (text: string) => {
    try {
      await navigator.clipboard.writeText(text);
    } catch {
      return onFailed?.();
    }
    setCopied(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), shownMs);
  };
  return [copied, (text) => void copy(text)];
}
