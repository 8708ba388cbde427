import { overlayText } from '../i18n-overlay';
import { Mascot } from './mascot';
import { mostUrgentTone } from './status';
import type { View } from './view';

/** The minimized capsule: a rounded button, or a strip that extends the notch on both sides. A click expands it. */
export function Minimized({ view: { state, lang, bridge, statusOf } }: { view: View }) {
  const { agents } = state;
  const [first] = agents;
  if (!first) return null;
  const tone = mostUrgentTone(agents.map((row) => statusOf(row).tone));
  return (
    <button
      type="button"
      className="ov-pill"
      aria-label={overlayText(lang, 'overlay.expand')}
      title={overlayText(lang, 'overlay.expand')}
      onClick={() => bridge.setMode('expanded')}
    >
      <Mascot row={first} pose={statusOf(first).pose} size={22} />
      <span className="ov-count" data-tone={tone}>
        {agents.length > 1 && agents.length}
        <i />
      </span>
    </button>
  );
}
