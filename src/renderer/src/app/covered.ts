import { useLayoutEffect } from 'react';

/** Everything but the side panel: what the settings cover while a preview stays open beside them. */
const COVERED = '.shell > :not(.panel, .panel-resizer)';

/** Neither Tab nor a screen reader has anything to look for in the work behind the settings. */
export function useCoveredWork(besidePreview: boolean): void {
  useLayoutEffect(() => {
    if (!besidePreview) return;
    const covered = [...document.querySelectorAll<HTMLElement>(COVERED)];
    for (const element of covered) element.inert = true;
    return () => {
      for (const element of covered) element.inert = false;
    };
  }, [besidePreview]);
}
