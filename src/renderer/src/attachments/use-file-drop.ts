import { isDialogOpen } from 'bolm-ui/open-layer';
import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

interface FileDropOptions {
  scope: 'window' | RefObject<HTMLElement | null>;
  enabled: boolean;
  onFiles: (files: readonly File[]) => void;
}

const dragHasFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes('Files') ?? false;

/** Returns whether a dialog or the settings cover the view. Files dropped on them aren't meant for it. */
const isCovered = () => isDialogOpen() || Boolean(document.querySelector('main')?.closest('[inert]'));

/**
 * Returns whether files are being dragged over the scope. The scope `window` leaves out elements with `data-drop-zone`.
 */
export function useFileDrop({ scope, enabled, onFiles }: FileDropOptions): boolean {
  const [dragging, setDragging] = useState(false);
  const passFiles = useEffectEvent(onFiles);

  useEffect(() => {
    const area = scope === 'window' ? window : scope.current;
    if (!enabled || !area) return;
    // Each element that the pointer enters or leaves sends an event, so `depth` counts the entered elements.
    let depth = 0;
    const at = (next: number) => {
      depth = next;
      setDragging(next > 0);
    };
    const belongsElsewhere = ({ target }: DragEvent) =>
      scope === 'window' &&
      (isCovered() || (target instanceof Element && target.closest('[data-drop-zone]') !== null));

    const end = new AbortController();
    const listen = (type: string, act: (event: DragEvent) => void) =>
      area.addEventListener(type, (event) => dragHasFiles(event as DragEvent) && act(event as DragEvent), {
        signal: end.signal,
      });
    listen('dragenter', (event) => {
      if (belongsElsewhere(event)) return;
      event.preventDefault();
      at(depth + 1);
    });
    listen('dragover', (event) => {
      if (belongsElsewhere(event)) return at(0);
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'copy';
      if (depth === 0) at(1);
    });
    listen('dragleave', (event) => {
      // Elements removed under the pointer send no event, so reset the count when the pointer leaves the window.
      at(event.relatedTarget === null ? 0 : Math.max(0, depth - 1));
    });
    listen('drop', (event) => {
      at(0);
      if (belongsElsewhere(event)) return;
      event.preventDefault();
      if (scope !== 'window') event.stopPropagation();
      const files = Array.from(event.dataTransfer?.files ?? []);
      if (files.length > 0) passFiles(files);
    });
    return () => {
      end.abort();
      setDragging(false);
    };
  }, [scope, enabled]);

  return dragging;
}
