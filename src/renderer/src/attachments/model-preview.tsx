/*
 * Shows a 3D model above its file row and loads it once it is scrolled into view. A model whose
 * last trial never ended is held back until the user asks for it. One effect owns the whole load:
 * it fetches the bytes, mounts the viewer and disposes of it when its inputs change or the
 * component unmounts.
 */
import { Button } from 'bolm-ui/button';
import { IconButton } from 'bolm-ui/icon-button';
import { Spinner } from 'bolm-ui/spinner';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { modelFormatOf } from './file-rules';
import { hungLastTime, startTrial } from './model-trials';
import type { ModelViewerHandle } from './model-viewer';

interface ModelPreviewProps {
  url: string;
  name: string;
  mime?: string | null;
  /** The file's row, shown below the model. */
  file: ReactNode;
}

async function fetchBytes(url: string, signal: AbortSignal): Promise<ArrayBuffer> {
  const response = await fetch(url, { signal });
  // `fetch` also resolves for statuses such as 404, whose body would otherwise be parsed as a
  // model.
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return response.arrayBuffer();
}

/** Returns whether the model has been scrolled into view, so that models in old messages aren't loaded before. */
function useSeen(stage: React.RefObject<HTMLElement | null>) {
  const [seen, setSeen] = useState(false);
  useEffect(() => {
    // Once the model has been seen, no observer is needed. Setting `seen` back to false runs this
    // effect again and starts a new one.
    if (seen || !stage.current) return;
    const sight = new IntersectionObserver((entries) => {
      if (entries.some((entry) => entry.isIntersecting)) setSeen(true);
    });
    sight.observe(stage.current);
    return () => sight.disconnect();
  }, [seen, stage]);
  return [seen, setSeen] as const;
}

export function ModelPreview({ url, name, mime, file }: ModelPreviewProps) {
  const stage = useRef<HTMLDivElement>(null);
  const viewer = useRef<ModelViewerHandle>(undefined);
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading');
  const [seen, setSeen] = useSeen(stage);
  const [held, setHeld] = useState(() => hungLastTime(url));

  useEffect(() => {
    const element = stage.current;
    if (!seen || held || !element) return;
    // Covers the entire load: the request, the parsing and the checks after each wait.
    const left = new AbortController();
    setState('loading');
    const load = async () => {
      // Importing the viewer here keeps its code from loading until a model is needed, and the
      // download runs alongside.
      const [{ mountModelViewer }, bytes] = await Promise.all([
        import('./model-viewer'),
        fetchBytes(url, left.signal),
      ]);
      if (left.signal.aborted) return;
      // Recorded before mounting, because a page that hangs while building the model can't record
      // it later. The record is also cleared when mounting fails with an error.
      const endTrial = startTrial(url);
      const handle = await mountModelViewer(element, bytes, {
        name,
        format: modelFormatOf(name, mime) ?? undefined,
        autoRotate: !matchMedia('(prefers-reduced-motion: reduce)').matches,
        // Runs the cleanup, which disposes of the dead viewer, and lets the next sighting mount a
        // new one.
        onLost: () => setSeen(false),
        signal: left.signal,
      }).finally(endTrial);
      // The cleanup has already run and found no handle in `viewer`, so this late one must be
      // disposed of here.
      if (left.signal.aborted) return handle.dispose();
      viewer.current = handle;
      setState('ready');
    };
    load().catch(() => {
      // An aborted load rejects as well, but its error must not overwrite the state of the load
      // that replaced it.
      if (!left.signal.aborted) setState('failed');
    });
    return () => {
      left.abort();
      viewer.current?.dispose();
      viewer.current = undefined;
    };
  }, [seen, setSeen, held, url, name, mime]);

  return (
    <div className="model">
      <div className="model-frame">
        <div
          ref={stage}
          className="model-stage"
          role="img"
          aria-label={name}
          title={state === 'ready' ? translate('attach.model3dHint') : undefined}
          // The arrow keys turn the model.
          tabIndex={state === 'ready' ? 0 : undefined}
        />
        {held && (
          <div className="model-held">
            <p>{translate('attach.model3dHeld')}</p>
            <Button size="sm" onClick={() => setHeld(false)}>
              {translate('attach.model3dShow')}
            </Button>
          </div>
        )}
        {!held && state === 'loading' && <Spinner size={20} label={translate('attach.opening')} />}
        {state === 'failed' && <p>{translate('attach.model3dFailed')}</p>}
        {state === 'ready' && (
          <IconButton
            className="model-reset"
            size="sm"
            icon="restart"
            label={translate('attach.model3dReset')}
            onClick={() => viewer.current?.reset()}
          />
        )}
      </div>
      {file}
    </div>
  );
}
