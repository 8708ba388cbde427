import { type RefObject, useEffect, useState } from 'react';

/**
 * Shows the panel large, over the whole window. It stays where it is in the page: an embedded page that is moved
 * loads anew.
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
      // A menu of the panel itself closes first.
      if (event.key !== 'Escape' || document.querySelector('.bw-popover')) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      setLarge(false);
    };
    window.addEventListener('keydown', onKeyDown, true);
    return () => {
      window.removeEventListener('keydown', onKeyDown, true);
      for (const one of others) one.inert = false;
    };
  }, [large, panel]);
  return { large, setLarge };
}
