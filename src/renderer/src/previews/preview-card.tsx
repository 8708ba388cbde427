/*
 * Draws an agent's web page as a card in which the preview's state decides nearly everything.
 * `usePreview` supplies that state and fresher data than the prop, and `usePreviewActions` builds
 * on its result to run the buttons. The state selects the note over the picture, the avatar's mood
 * and the buttons on offer. The picture area and the expand button both open the panel inside the
 * app, while a separate button opens the page in the browser.
 */
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { showToast } from 'bolm-ui/toast';
import { useCopied } from 'bolm-ui/tools/use-copied';
import { translate } from '@/lib/texts/translate';
import { openPreviewPanel } from '@/store/panels';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useKnownAgents } from '@/ui/known-agents';
import {
  PreviewActionButton,
  PreviewFavicon,
  PreviewShot,
  PreviewSkeleton,
  PreviewStatus,
} from './preview-parts';
import {
  type KnownPreview,
  type PreviewState,
  previewKindLine,
  previewStopNoteKey,
  previewTitle,
  urlHost,
  urlPath,
} from './preview-rules';
import { ShareMenu } from './share-menu';
import { usePreview } from './use-preview';
import { usePreviewActions } from './use-preview-actions';

const COPIED_MS = 1600;

/** Returns the note shown over the picture of a page that isn't running. */
function noteOf(state: PreviewState, preview: KnownPreview): { icon: IconName; text: string } | null {
  const { status, stop_reason, status_detail } = preview;
  // Deletion is checked before the stored status, which may still say something else about the
  // page.
  if (state === 'gone') return { icon: 'trash', text: translate('preview.deletedTitle') };
  if (state === 'err') {
    return { icon: 'alert', text: translate('pva.note.error', { detail: status_detail ?? '' }) };
  }
  // A live page needs no note, and `Shot` draws its own shimmering text for a starting one.
  if (state !== 'stop') return null;
  if (status !== 'archived') return { icon: 'pause', text: translate(previewStopNoteKey(stop_reason)) };
  // Being archived takes precedence over the stop reason, which only picks the wording: `archived`
  // with `idle` gives `pva.note.archivedIdle`, and any other or missing reason gives
  // `pva.note.archived`.
  const key = stop_reason === 'idle' ? 'pva.note.archivedIdle' : 'pva.note.archived';
  return { icon: 'pause', text: translate(key) };
}

/**
 * Draws the picture with at most one note over it. While the state is still null, the picture
 * appears without a note. A deleted page gets a skeleton instead of its picture.
 */
function Shot({ state, preview }: { state: PreviewState | null; preview: KnownPreview }) {
  const note = state && noteOf(state, preview);
  return (
    <span className="preview-view">
      {state === 'gone' ? (
        <PreviewSkeleton />
      ) : (
        <PreviewShot id={preview.id} live={state === 'live'} starting={state === 'start'} />
      )}
      {state === 'start' && (
        <span className="preview-note">
          <span className="preview-shimmer">{translate('preview.asked')}</span>
        </span>
      )}
      {note && (
        <span className="preview-note" data-tone={state === 'err' ? 'error' : undefined}>
          <Icon name={note.icon} size={14} />
          <span>{note.text}</span>
        </span>
      )}
    </span>
  );
}

/** Shows a web page that an agent builds: its picture, its state and the available actions. */
export function PreviewCard({ preview }: { preview: KnownPreview }) {
  const view = usePreview(preview.id, preview);
  const { live, s: state } = view;
  // The prop bridges the time until the hook has a record of its own.
  const p = view.p ?? preview;
  const actions = usePreviewActions(p.id, view);
  const failed = () => showToast({ tone: 'error', title: translate('preview.copyFailed') });
  const [copied, copy] = useCopied(failed, COPIED_MS);
  // The agent can be unknown although the record names its id. The footer then shows the avatar
  // without a name.
  const agent = useKnownAgents().byId.get(live?.agent_id ?? '');
  // Kept apart from `state`, because an archived page shares the state `stop` with one that is
  // merely paused; the badge and the restart button's label need the difference.
  const archived = p.status === 'archived';
  const title = previewTitle(p);
  // Not to be confused with `actions.open`, which the button for the browser calls.
  const open = () => openPreviewPanel(p.id);
  // Changes labels, not callbacks. Stopping a static page is called archiving, and starting it
  // again is called restoring if it is archived. An archived server, by contrast, still gets
  // `preview.restart`.
  const isStatic = p.kind === 'static';
  // A live page can be stopped, and a stopped or failed one restarted; while it starts or its
  // state is unknown, neither button appears. A deleted page loses the whole toolbar and its main
  // button is disabled. Any running action blocks stopping and restarting, but the share menu
  // waits only for `share`.
  return (
    <article className="bw-card preview-card" aria-label={title} data-state={state ?? undefined}>
      <button
        type="button"
        className="preview-main"
        disabled={state === 'gone'}
        aria-label={translate('pva.openNamed', { name: title })}
        onClick={open}
      >
        <span className="preview-head">
          <PreviewFavicon src={p.favicon} />
          <b title={title}>{title}</b>
          {p.url && (
            <span className="preview-address" title={p.url}>
              {urlHost(p.url)}
              {urlPath(p.url)}
            </span>
          )}
          {state && <PreviewStatus state={state} archived={archived} />}
        </span>
        <Shot state={state} preview={p} />
      </button>
      <footer className="preview-foot">
        <span className="preview-by">
          {live?.agent_id && (
            <AgentAvatar
              agentId={live.agent_id}
              size={16}
              still
              state={state === 'start' ? 'working' : state === 'err' ? 'error' : 'idle'}
            />
          )}
          <span>
            {agent && (
              <>
                <b>{agent.name}</b> ·{' '}
              </>
            )}
            {p.kind && previewKindLine(p)}
          </span>
        </span>
        {state !== 'gone' && (
          <div role="toolbar" aria-label={translate('pva.actions')} className="preview-actions">
            <PreviewActionButton icon="expand" label={translate('preview.open')} onClick={open} />
            <PreviewActionButton
              icon="external"
              label={translate('preview.openBrowser')}
              disabled={state !== 'live'}
              onClick={() => void actions.open()}
            />
            <PreviewActionButton
              icon={copied ? 'check' : 'link'}
              label={translate(copied ? 'preview.copied' : 'preview.copyLink')}
              disabled={!p.url}
              onClick={() => copy(p.url ?? '')}
            />
            {state === 'live' && (
              <PreviewActionButton
                icon="stop"
                label={translate(isStatic ? 'pva.archive' : 'pva.stop')}
                disabled={actions.busy !== null}
                onClick={() => void actions.stop()}
              />
            )}
            {(state === 'stop' || state === 'err') && (
              <PreviewActionButton
                icon="refresh"
                label={translate(archived && isStatic ? 'preview.restore' : 'preview.restart')}
                disabled={actions.busy !== null}
                onClick={() => void actions.restart()}
              />
            )}
            <ShareMenu
              shares={live?.shares ?? []}
              disabled={actions.busy === 'share'}
              onShare={(lifetime) => void actions.share(lifetime)}
              onCopy={(share) => void actions.copyShare(share)}
              onRevoke={(share) => void actions.revoke(share)}
            />
          </div>
        )}
      </footer>
    </article>
  );
}
