import { useLayoutEffect } from 'react';

/** Everything except the side panel, in which a preview stays open beside the settings. */
const COVERED = '.shell > :not(.panel, .panel-resizer)';

/** Keeps Tab and screen readers away from what the settings cover while a preview is open beside them. */
export function useInertBehindSettings(besidePreview: boolean): void {
  useLayoutEffect(() => {
    if (!besidePreview) return;
    const covered = [...document.querySelectorAll<HTMLElement>(COVERED)];
    for (const element of covered) element.inert = true;
    return () => {
      for (const element of covered) element.inert = false;
    };
  }, [besidePreview]);
}
