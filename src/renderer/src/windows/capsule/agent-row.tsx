/*
 * Draws one row of the expanded capsule: mascot, name, current line, progress and stop button.
 * `Row` picks the voice or the agent variant, and `statusOf` supplies the line, tone, pose and
 * `live` flag that decide what an agent's row contains. The same component serves as the large
 * single row and as a compact list row, depending on `only`.
 */
import type { CapsuleRow } from '@shared/capsule/payload';
import type { ReactNode } from 'react';
import { overlayText } from '../i18n-overlay';
import { Stop } from './controls';
import { useElapsed } from './elapsed';
import { Mascot } from './mascot';
import type { View } from './view';
import { VoiceRow } from './voice-row';

interface RowProps {
  row: CapsuleRow;
  view: View;
  /** Whether this is the only agent. Its row is larger than the rows of a list. */
  only?: boolean;
  /** The capsule's own buttons, which are in this row if it is the only one. */
  actions?: ReactNode;
}

export const Row = (props: RowProps) => (props.row.voice ? <VoiceRow {...props} /> : <AgentRow {...props} />);

function AgentRow({ row, view, only, actions }: RowProps) {
  const { lang, bridge, statusOf } = view;
  const { line, tone, pose, live } = statusOf(row);
  const { progress } = row;
  // A live list row prefers the progress label, and an empty label falls back to the step's line.
  // The single row keeps the line, since its label has a place below.
  const said = !only && tone === 'live' ? progress?.label || line : line;
  return (
    <div className="ov-row" data-only={only || undefined} data-tone={tone}>
      <Mascot row={row} pose={pose} size={only ? 36 : 28} />
      <div className="ov-words">
        <div className="ov-name">
          <b>{row.name}</b>
          {live && <Meta row={row} view={view} />}
        </div>
        <div className="ov-line" title={row.stopError ?? undefined}>
          {said}
        </div>
        {!only && <Bar value={progress?.value} />}
      </div>
      {actions}
      {live ? (
        <Stop
          label={overlayText(lang, 'overlay.stop', { name: row.name })}
          disabled={row.stopping}
          onClick={() => bridge.stop(row.id)}
        />
      ) : (
        <span className="ov-stop-room" />
      )}
      {only && progress && (
        <div className="ov-progress">
          <Bar value={progress.value} />
          <span>{progress.label}</span>
        </div>
      )}
    </div>
  );
}

/**
 * A component of its own, so that the timer in `useElapsed` renders only this text again and ends
 * when the row is no longer live. A run with 0 steps is shown as 1.
 */
function Meta({ row, view: { lang } }: { row: CapsuleRow; view: View }) {
  const time = useElapsed(row.startedAt, lang);
  return (
    <span className="ov-meta">{overlayText(lang, 'overlay.meta', { n: Math.max(1, row.steps), time })}</span>
  );
}

/**
 * Checks the type rather than truthiness, so 0 still draws an empty bar while null and undefined
 * draw none. Values are clamped: 1.3 becomes a scale of `1 1`.
 */
const Bar = ({ value }: { value: number | null | undefined }) =>
  typeof value === 'number' && (
    <span className="ov-bar">
      <i style={{ scale: `${Math.min(1, Math.max(0, value))} 1` }} />
    </span>
  );
