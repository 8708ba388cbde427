/*
 * Explains why a preview has no running page and offers the fitting way on. The stopped view picks
 * a mood, a text and buttons from the state and the stored fields, and hands them to a shared
 * block that does the layout. A deleted preview gets no buttons, a failed one shows its log with
 * two choices, and any other gets a single start button.
 */
import { Button } from 'bolm-ui/button';
import type { CritterState } from 'bolm-ui/critter/poses';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { type KnownPreview, type PreviewState, previewStopTextKey } from './preview-rules';

interface StateBlockProps {
  /**
   * Without an id the avatar is drawn with `brand` set.
   */
  agentId: string | null | undefined;
  mood: CritterState;
  text: string;
  detail?: ReactNode;
  actions?: ReactNode;
}

/** Shown instead of the page: explains its state and offers what helps. */
export const StateBlock = ({ agentId, mood, text, detail, actions }: StateBlockProps) => (
  <div className="preview-state">
    <AgentAvatar agentId={agentId} brand={!agentId} size={36} state={mood} still />
    <p>{text}</p>
    {detail}
    {actions && <div className="preview-state-actions">{actions}</div>}
  </div>
);

interface StoppedViewProps {
  preview: KnownPreview;
  /**
   * Leaves out `live` and `start`, for which this view has no text.
   */
  state: Extract<PreviewState, 'gone' | 'err' | 'stop'>;
  agentId: string | null | undefined;
  agentName: string;
  busy: boolean;
  onStart: () => void;
  onCheck: () => void;
}

/**
 * An archived preview has its own two texts, and only the reason `idle` is told apart there.
 * Otherwise the reason selects the text: `stopped` with no reason gives `pva.stopText.ended`.
 */
function stopText({ status, stop_reason }: KnownPreview): string {
  if (status !== 'archived') return translate(previewStopTextKey(stop_reason));
  return translate(stop_reason === 'idle' ? 'pva.stopText.archivedIdle' : 'pva.stopText.archived');
}

/** Shows why a preview isn't running, and offers to start it. */
export function StoppedView(props: StoppedViewProps) {
  const { preview, state, agentId, agentName, busy, onStart, onCheck } = props;
  if (state === 'gone') {
    const text = `${translate('preview.deletedTitle')} ${translate('preview.deletedText')}`;
    return <StateBlock agentId={agentId} mood="sleeping" text={text} />;
  }
  // `previewState` returns `err` only if there is a `status_detail` and no stop reason, so the
  // detail can be shown as the log.
  if (state === 'err') {
    return (
      <StateBlock
        agentId={agentId}
        mood="error"
        text={translate(preview.kind === 'server' ? 'pva.errServer' : 'pva.errStatic')}
        detail={preview.status_detail && <pre className="preview-log">{preview.status_detail}</pre>}
        actions={
          <>
            <Button variant="primary" loading={busy} onClick={onStart}>
              {translate('pva.ask', { name: agentName })}
            </Button>
            <Button variant="ghost" onClick={onCheck}>
              {translate('pva.check')}
            </Button>
          </>
        }
      />
    );
  }
  // Only the label depends on this: an archived static preview says restore, an archived server
  // says start, and both call `onStart`.
  const restorable = preview.status === 'archived' && preview.kind === 'static';
  return (
    <StateBlock
      agentId={agentId}
      mood="sleeping"
      text={stopText(preview)}
      actions={
        <Button variant="primary" icon="play" loading={busy} onClick={onStart}>
          {translate(restorable ? 'preview.restore' : 'pva.start')}
        </Button>
      }
    />
  );
}
