/*
 * Lays out the whole window of a call from a single `CallView`, from the header with the running
 * time down to the buttons. `CallWidget` chooses the speaker once and passes it to both
 * `callStatus` and `CallCats`, so that the text and the picture agree. An error replaces the
 * banner, the lines and the notice, and `Trouble` then offers ways to go on. What the person does
 * goes back through the handlers of the view.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { translate } from '@/lib/texts/translate';
import { useTickingNow } from '@/runs/clock';
import { formatDuration } from '@/voice/dictation-text';
import { callStatus } from '../call-status';
import type { CallLine, CallView } from '../call-view';
import { CallButtons } from './call-buttons';
import { CallCats } from './call-cat';

/** A separate component, so that the whole view isn't rendered every second. */
const Elapsed = ({ since }: { since: number }) => (
  <span className="call-time">· {formatDuration(useTickingNow(true) - since)}</span>
);

function Line({ line, big = false }: { line: CallLine; big?: boolean }) {
  // `later` arrives trimmed from `spokenLines`, so the markup below puts a space before it.
  const { who, text, later, caret, quiet } = line;
  // React would write `false` into a data attribute as text, and a selector that only tests for
  // the attribute would still match. `undefined` leaves the attribute out.
  return (
    <p className="call-line" data-big={big || undefined} data-quiet={quiet || undefined}>
      {who && (
        <>
          <b>{who}</b> ·{' '}
        </>
      )}
      {text}
      {later && <span className="call-later"> {later}</span>}
      {caret && <span className="call-caret" aria-hidden />}
    </p>
  );
}

/**
 * A retry is offered for every error, but the settings only if access was denied and the view has
 * a handler that opens them.
 */
function Trouble({ view, error }: { view: CallView; error: NonNullable<CallView['error']> }) {
  return (
    <>
      <p className="call-line" data-big>
        {error.text}
      </p>
      <div className="call-help">
        <Button variant="primary" onClick={view.onRetry}>
          {translate('callD1.retry')}
        </Button>
        {error.fault === 'denied' && view.onOpenSettings && (
          <Button onClick={view.onOpenSettings}>{translate('callD1.openSettings')}</Button>
        )}
      </div>
    </>
  );
}

function Banner({ view }: { view: CallView }) {
  // At most one banner is shown: an error suppresses it, and a weak connection comes before an
  // unreachable agent.
  if (view.error) return null;
  if (view.weak) {
    return (
      <p className="call-banner" data-tone="waiting">
        <Icon name="wifiOff" size={16} />
        {translate('callD1.weakHint')}
      </p>
    );
  }
  return (
    view.unreachable && (
      <p className="call-banner">
        <Icon name="pause" size={16} />
        {view.unreachable}
      </p>
    )
  );
}

export function CallWidget({ view }: { view: CallView }) {
  const { before, now, notice, error } = view;
  // Falls back to the first agent if `speakerId` matches none. With an empty list, `speaker` is
  // undefined, and `CallCats` shows just an empty space.
  const speaker = view.agents.find(({ id }) => id === view.speakerId) ?? view.agents[0];
  const [dot, status] = callStatus(view, speaker);
  // The `call-news` element is rendered even when it is empty, because screen readers announce
  // changes inside a live region that already exists and can miss one that is inserted together
  // with its text.
  return (
    <section className="call" role="dialog" aria-label={translate('callD1.label')} data-os={view.os}>
      <header className="call-head">
        {view.channel && <Icon name="hash" size={15} />}
        <h1 title={view.title}>{view.title}</h1>
        <Elapsed since={view.startedAt} />
        <IconButton
          icon="external"
          label={translate('callD1.showMain')}
          tip={false}
          onClick={view.onShowMain}
        />
      </header>
      <Banner view={view} />
      <CallCats view={view} speaker={speaker} />
      <p className="call-status" data-dot={dot} role="status">
        {status}
      </p>
      <div className="call-lines bw-scroll">
        {!error && before && <Line line={before} />}
        {!error && now && <Line line={now} big />}
        {/* The lines above aren't announced: they are spoken, and the call would hear a screen reader repeat them. */}
        <div className="call-news" aria-live="polite">
          {error && <Trouble view={view} error={error} />}
          {!error && notice && (
            <p className="call-line" data-quiet>
              {notice}
            </p>
          )}
        </div>
      </div>
      <CallButtons view={view} />
    </section>
  );
}
