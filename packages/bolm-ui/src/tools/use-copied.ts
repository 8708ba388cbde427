import { useEffect, useRef, useState } from 'react';

const COPIED_MS = 1400;

const writeClipboard = (text: string, html?: string) =>
  html
    ? navigator.clipboard.write([new ClipboardItem({ 'text/plain': text, 'text/html': html })])
    : navigator.clipboard.writeText(text);

/**
 * Copies a text, after which `copied` is true for a moment. `onFailed` may be left out: a button that doesn't change
 * shows well enough that nothing was copied.
 */
export function useCopied(
  onFailed?: () => void,
  shownMs = COPIED_MS,
): [copied: boolean, copy: (text: string, html?: string) => void] {
  const [copied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const copy = async (text: string, html?: string) => {
    try {
      await writeClipboard(text, html);
    } catch {
      return onFailed?.();
    }
    setCopied(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), shownMs);
  };
  return [copied, (text, html) => void copy(text, html)];
}
