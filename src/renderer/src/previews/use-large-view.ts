import { type RefObject, useEffect, useState } from 'react';
import { counters, getState, subscribeStore } from '@/store/state';

/**
 * Shows the panel large, over the whole window. It keeps its place in the DOM, because moving an embedded page reloads
 * it.
 */
export function useLargeView(panel: RefObject<HTMLElement | null>) {
  const [large, setLarge] = useState(false);
  useEffect(() => {
    const area = panel.current?.parentElement;
    if (!large || !area) return;
    const others = [...(area.parentElement?.children ?? [])].filter(
      (one): one is HTMLElement => one instanceof HTMLElement && one !== area && !one.inert,
    );
    for (const one of others) one.inert = true;
    const onKeyDown = (event: KeyboardEvent) => {
      // The Escape key first closes an open menu of the panel.
      if (event.key !== 'Escape' || document.querySelector('.bw-popover')) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      setLarge(false);
    };
    window.addEventListener('keydown', onKeyDown, true);
    // A link or a notification may open another view, which the large panel would cover.
    const here = counters.navSeq;
    const { settingsOpen } = getState();
    const stopWatching = subscribeStore(() => {
      if (counters.navSeq !== here || getState().settingsOpen !== settingsOpen) setLarge(false);
    });
    return () => {
      stopWatching();
      window.removeEventListener('keydown', onKeyDown, true);
      for (const one of others) one.inert = false;
    };
  }, [large, panel]);
  return { large, setLarge };
}
