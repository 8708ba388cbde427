import { isDialogOpen } from 'bolm-ui/open-layer';
import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

interface FileDropOptions {
  scope: 'window' | RefObject<HTMLElement | null>;
  enabled: boolean;
  onFiles: (files: readonly File[]) => void;
}

const dragHasFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes('Files') ?? false;

/** A dialog or the settings lie above the work: what is dropped there isn't meant for what is behind. */
const isCovered = () => isDialogOpen() || Boolean(document.querySelector('main')?.closest('[inert]'));

/** True while files are dragged over the scope. The window leaves elements with `data-drop-zone` alone. */
export function useFileDrop({ scope, enabled, onFiles }: FileDropOptions): boolean {
  const [dragging, setDragging] = useState(false);
  const give = useEffectEvent(onFiles);

  useEffect(() => {
    const area = scope === 'window' ? window : scope.current;
    if (!enabled || !area) return;
    // Every element on the way is entered and left for itself.
    let depth = 0;
    const at = (next: number) => {
      depth = next;
      setDragging(next > 0);
    };
    const elsewhere = ({ target }: DragEvent) =>
      scope === 'window' &&
      (isCovered() || (target instanceof Element && target.closest('[data-drop-zone]') !== null));

    const end = new AbortController();
    const hear = (type: string, act: (event: DragEvent) => void) =>
      area.addEventListener(type, (event) => dragHasFiles(event as DragEvent) && act(event as DragEvent), {
        signal: end.signal,
      });
    hear('dragenter', (event) => {
      if (elsewhere(event)) return;
      event.preventDefault();
      at(depth + 1);
    });
    hear('dragover', (event) => {
      if (elsewhere(event)) return at(0);
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'copy';
      if (depth === 0) at(1);
    });
    hear('dragleave', (event) => {
      // Elements that vanish under the pointer never tell that they were left; the edge of the window does.
      at(event.relatedTarget === null ? 0 : Math.max(0, depth - 1));
    });
    hear('drop', (event) => {
      at(0);
      if (elsewhere(event)) return;
      event.preventDefault();
      if (scope !== 'window') event.stopPropagation();
      const files = Array.from(event.dataTransfer?.files ?? []);
      if (files.length > 0) give(files);
    });
    return () => {
      end.abort();
      setDragging(false);
    };
  }, [scope, enabled]);

  return dragging;
}
