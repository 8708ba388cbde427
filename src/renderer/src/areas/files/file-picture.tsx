import { IconButton } from 'bolm-ui/icon-button';
import { isLayerOpen } from 'bolm-ui/open-layer';
import { RetryablePicture } from 'bolm-ui/picture';
import { isFocusFree } from 'bolm-ui/return-focus';
import { useEffect, useRef } from 'react';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { openAreaPanel } from '@/store/panels';
import { resolveAssetUrl } from '@/store/sending/attachments';
import { fileKey } from './file-facts';
import { useImageGroup } from './shown-files';

/** How many pictures before the last loaded one the next page is requested. */
const NEAR_END = 3;
const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };

const isWriting = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea, select'));

/** The last step, unless the focus is outside the panel. The next picture has a new panel, which focuses its button. */
let lastStep = 0;

/** Shows a picture, with buttons and arrow keys to step through the pictures in the list. */
export function FilePicture({ file }: { file: FileItem }) {
  const { keys, more, loadMore } = useImageGroup();
  const at = keys.indexOf(fileKey(file));
  const isGroup = at >= 0 && keys.length > 1;
  // Steps aren't added to the history of panels, so that Back doesn't lead through all pictures.
  const go = (step: number) => {
    const key = at >= 0 ? keys[at + step] : undefined;
    if (!key) return false;
    if (isFocusFree() || document.activeElement?.closest('.panel')) lastStep = step;
    openAreaPanel('files', key, { push: false });
    return true;
  };
  useEffect(() => {
    lastStep = 0;
  }, []);

  const isNearEnd = at >= 0 && at >= keys.length - NEAR_END && more;
  // `loadMore` changes with every loaded page, so this effect runs again if a page contained no pictures.
  useEffect(() => {
    if (isNearEnd) loadMore();
  }, [isNearEnd, loadMore]);

  const step = useRef(go);
  step.current = go;
  useEffect(() => {
    if (!isGroup) return;
    const hear = (event: KeyboardEvent) => {
      const by = STEPS[event.key];
      const modified = event.metaKey || event.ctrlKey || event.altKey || event.shiftKey;
      if (!by || modified || event.defaultPrevented || isWriting(event.target) || isLayerOpen()) return;
      if (step.current(by)) event.preventDefault();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, [isGroup]);

  const source = file.display_url || file.thumbnail_url || file.url || '';
  const place = { i: at + 1, n: keys.length };
  return (
    <figure className="file-picture">
      <div>
        <RetryablePicture key={source} src={resolveAssetUrl(source)} alt={file.name} draggable={false} />
        {at > 0 && (
          <IconButton
            icon="chevronLeft"
            className="file-prev"
            label={translate('attach.prev')}
            autoFocus={lastStep === -1 || (lastStep === 1 && at === keys.length - 1)}
            onClick={() => go(-1)}
          />
        )}
        {at >= 0 && at < keys.length - 1 && (
          <IconButton
            icon="chevronRight"
            className="file-next"
            label={translate('attach.next')}
            autoFocus={lastStep === 1 || (lastStep === -1 && at === 0)}
            onClick={() => go(1)}
          />
        )}
      </div>
      {isGroup && (
        <figcaption>
          {translate(more ? 'arf.lbCountMore' : 'arf.lbCount', place)} · {translate('arf.lbHintPanel')}
        </figcaption>
      )}
    </figure>
  );
}
