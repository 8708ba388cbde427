import { isLayerOpen } from 'bolm-ui/open-layer';
import { useEffect, useRef } from 'react';
import { isAutoFocusPrevented } from '@/store/place/focus';

const isWriting = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea, select'));

/**
 * Lets a digit key choose an option of the first open question in the element. If that question has fewer options, or
 * its answer is being sent, nothing happens.
 */
export function useAnswerKeys() {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      const { key, target, repeat, defaultPrevented } = event;
      if (!/^[1-9]$/.test(key) || repeat || defaultPrevented) return;
      if (event.metaKey || event.ctrlKey || event.altKey || isWriting(target) || isLayerOpen()) return;
      // The digit belongs to a text that the person was typing when its field disappeared.
      if (isAutoFocusPrevented()) return;
      const question = list.current?.querySelector('[data-question]');
      const option = question?.querySelectorAll<HTMLButtonElement>('[data-option]')[Number(key) - 1];
      if (!option) return;
      event.preventDefault();
      option.click();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);
  return list;
}
