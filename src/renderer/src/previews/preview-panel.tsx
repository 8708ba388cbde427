/*
 * Shows a preview as a small browser with a title bar, a toolbar and the embedded page. Data flows
 * through a chain of hooks: `usePreview` tells the state, `useOpenPreview` gets an address once
 * the page is live, and `useEmbeddedPage` uses that address and the `place` element to provide the
 * page and facts about it. The body shows either the page or what `replacement` returns for the
 * current state. The frame stays mounted through load errors, so recovering from one doesn't
 * require a new element.
 */
import { Button } from 'bolm-ui/button';
import { ProgressBar } from 'bolm-ui/progress-bar';
import { Skeleton } from 'bolm-ui/skeleton';
import { useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { closePanel } from '@/store/panels';
import { useKnownAgents } from '@/ui/known-agents';
import { PanelBackButton } from '@/ui/panel-back-button';
import { PreviewFavicon, PreviewSkeleton, PreviewStatus } from './preview-parts';
import { type KnownPreview, previewTitle, urlHost, urlPath } from './preview-rules';
import { StateBlock, StoppedView } from './preview-state-view';
import { type Device, PreviewToolbar } from './preview-toolbar';
import { useEmbeddedPage } from './use-embedded-page';
import { useLargeView } from './use-large-view';
import { useOpenPreview } from './use-open-preview';
import { usePreview } from './use-preview';
import { usePreviewActions } from './use-preview-actions';
import '@/ui/area/texts';
import './preview-panel.css';

const Loading = () => (
  <div className="preview-loading" role="status" aria-busy>
    <span className="bw-sr">{translate('loading')}</span>
    <Skeleton w="40%" h={12} />
    <Skeleton w="100%" h={120} r={8} />
    <Skeleton w="70%" h={10} />
    <Skeleton w="55%" h={10} />
  </div>
);

const Detail = ({ children }: { children: string }) => <p className="preview-detail">{children}</p>;

/** Shows an agent's web page next to the conversation, like a small browser. */
export function PreviewPanel({ previewId }: { previewId: string }) {
  const panel = useRef<HTMLElement>(null);
  // The element meant to hold the embedded page. It is rendered only while the preview is live, so
  // the ref is null in the other states.
  const place = useRef<HTMLDivElement>(null);
  const [device, setDevice] = useState<Device>('desktop');
  const { large, setLarge } = useLargeView(panel);
  const view = usePreview(previewId);
  const { p, live, s, refresh, loadErr } = view;
  const running = s === 'live';
  const { opened, error, open } = useOpenPreview(previewId, running);
  const { page, facts } = useEmbeddedPage(place, opened);
  const actions = usePreviewActions(previewId, view);
  const { byId } = useKnownAgents();

  // Until the record arrives, an object with just the id lets the title and the other helpers
  // work.
  const preview: KnownPreview = p ?? { id: previewId };
  // Looks like a detour, but drops the id of an agent that isn't known. `agentName` then falls
  // back to a general term.
  const agentId = byId.get(live?.agent_id ?? '')?.id;
  const agentName = byId.get(agentId ?? '')?.name ?? translate('pva.theAgent');
  const title = previewTitle(preview);
  // The page may have navigated since it was opened, so its own address comes first, but only
  // while it runs. After a stop, the preview's recorded address takes over. With neither, the
  // header shows no address.
  const address = (running && facts.at) || preview.url || '';
  // An error from opening the preview wins over one from the page itself.
  const failure = error ?? facts.failed;

  const reload = () => {
    // Reloading in place needs a page that has loaded properly. After a failure, or before there
    // is a page, both the preview's state and its address are requested again.
    if (page && !failure) return page.reload();
    void refresh();
    void open();
  };
  const restart = () => void actions.restart();
  const browse = () => void actions.open();

  // Returns what fills the body instead of the page, or nothing visible if the page is live and
  // has no failure. The checks build on each other: the state has to be known first, and the last
  // part relies on the page being live.
  const replacement = () => {
    if (!s) {
      // A load error matters only while there is no state. If a later refresh fails, the panel
      // keeps showing the state that it already knows.
      if (!loadErr) return <Loading />;
      return (
        <StateBlock
          agentId={null}
          mood="error"
          text={translate('preview.openFailed')}
          detail={<Detail>{loadErr}</Detail>}
          actions={
            <Button variant="primary" onClick={() => void refresh()}>
              {translate('ar.retry')}
            </Button>
          }
        />
      );
    }
    if (s === 'start') {
      return (
        <div className="preview-frame" data-device={device}>
          <PreviewSkeleton shimmer />
          <div className="preview-starting" role="status">
            <p className="preview-shimmer">
              {translate(preview.kind === 'server' ? 'pva.startingServer' : 'pva.startingStatic')}
            </p>
            <p>{translate('pva.startingSub', { name: agentName })}</p>
          </div>
        </div>
      );
    }
    // Starting has been dealt with above, so this covers pages that are stopped, failed or
    // deleted.
    if (s !== 'live') {
      return (
        <StoppedView
          preview={preview}
          state={s}
          agentId={agentId}
          agentName={agentName}
          busy={actions.busy === 'restart'}
          onStart={restart}
          onCheck={() => void refresh()}
        />
      );
    }
    // The page is live but couldn't be opened or loaded. The frame below is hidden at the same
    // time, so the message takes its place. Its main button calls `reload`, which asks for a new
    // address because `failure` is set.
    return (
      failure && (
        <StateBlock
          agentId={agentId}
          mood="error"
          text={translate('pva.loadFailed')}
          detail={<Detail>{failure}</Detail>}
          actions={
            <>
              <Button variant="primary" icon="refresh" onClick={reload}>
                {translate('preview.reload')}
              </Button>
              <Button variant="ghost" onClick={browse}>
                {translate('preview.openBrowser')}
              </Button>
            </>
          }
        />
      )
    );
  };

  // In the large view the same section becomes a modal dialog above a scrim, and pressing the
  // scrim makes it small again. The section keeps its position in the tree either way, so React
  // keeps its element and the embedded page isn't rebuilt when the size changes.
  return (
    <>
      {large && <div className="preview-scrim" aria-hidden onPointerDown={() => setLarge(false)} />}
      <section
        ref={panel}
        className="preview-panel"
        aria-label={translate('pva.view', { name: title })}
        data-state={s ?? undefined}
        data-large={large || undefined}
        {...(large && { role: 'dialog', 'aria-modal': true })}
      >
        <header className="preview-panel-head">
          <div className="preview-titles">
            {!large && <PanelBackButton />}
            <PreviewFavicon src={(running && facts.favicon) || preview.favicon} />
            <b title={title}>{title}</b>
            {s && <PreviewStatus state={s} archived={preview.status === 'archived'} />}
            {address && (
              <span className="preview-address" title={address}>
                {urlHost(address)}
                {urlPath(address)}
              </span>
            )}
          </div>
          <PreviewToolbar
            live={running}
            back={facts.back}
            fwd={facts.fwd}
            device={device}
            large={large}
            onBack={() => page?.goBack()}
            onForward={() => page?.goForward()}
            onReload={reload}
            onDevice={setDevice}
            onBrowser={browse}
            onLarge={setLarge}
            onClose={() => {
              setLarge(false);
              closePanel();
            }}
          />
        </header>
        <div className="preview-body">
          {replacement()}
          {running && (
            // Hidden instead of removed while an error is shown, because a removed page loses its state.
            <div className="preview-frame" data-device={device} hidden={Boolean(failure)}>
              {!opened && <PreviewSkeleton shimmer />}
              <div ref={place} className="preview-page" />
              {facts.loading && <ProgressBar label={translate('loading')} className="preview-progress" />}
            </div>
          )}
        </div>
      </section>
    </>
  );
}
