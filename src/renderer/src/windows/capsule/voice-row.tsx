/*
 * Renders a voice row in two layouts. Alone (`only`), it shows the status in its line and the
 * spoken answer in a block below; otherwise the line itself holds the answer, or the status while
 * there is no text. The block measures its text and reports the result through the bridge, while
 * the state decides whether it is open.
 */
import type { CapsuleRow } from '@shared/capsule/payload';
import { ISLAND } from '@shared/capsule/shape';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { overlayText } from '../i18n-overlay';
import { Stop } from './controls';
import { Mascot } from './mascot';
import type { View } from './view';

const FOLDED_LINES = 3;

interface VoiceRowProps {
  row: CapsuleRow;
  view: View;
  only?: boolean;
  actions?: ReactNode;
}

export function VoiceRow({ row, view, only, actions }: VoiceRowProps) {
  const { lang, bridge, statusOf } = view;
  const { line, pose, tone } = statusOf(row);
  const text = row.voice?.text ?? '';
  return (
    <div className="ov-row" data-only={only || undefined} data-tone={tone}>
      <Mascot row={row} pose={pose} size={only ? 36 : 28} />
      <div className="ov-words">
        <div className="ov-name">
          <b>{row.name || overlayText(lang, 'overlay.voiceName')}</b>
        </div>
        <div className="ov-line">{only ? line : text || line}</div>
      </div>
      {actions}
      <Stop label={overlayText(lang, 'overlay.voiceStop')} onClick={() => bridge.stop(row.id)} />
      {only && text && <Answer text={text} view={view} />}
    </div>
  );
}

/** Shows a spoken answer, folded to three lines at first. It reports the text's height, which the window adapts to. */
function Answer({ text, view: { state, bridge, lang } }: { text: string; view: View }) {
  // The button only sends `setMessage`; the text opens or folds when a new state brings another
  // `messageExpanded`.
  const { messageExpanded: open, messageMax } = state;
  const words = useRef<HTMLParagraphElement>(null);
  const [long, setLong] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height depends on the text.
  useLayoutEffect(() => {
    // Measures the paragraph and not the box around it, whose `maxHeight` cuts the text, so this
    // is the full height even when folded.
    const height = words.current?.offsetHeight ?? 0;
    const overflow = height > FOLDED_LINES * ISLAND.messageLineH + 1;
    // The open text has its own width and may wrap into fewer lines, so only the folded text
    // decides this.
    if (!open) setLong(overflow);
    bridge.measureMessage({ overflow, height, wide: open });
  }, [text, open, bridge]);
  // A fixed width makes the lines wrap the same way whatever size the window has at the moment of
  // measuring.
  const width = (open ? ISLAND.messageWidth : ISLAND.width) - 32;
  return (
    <div className="ov-answer">
      <div
        className="ov-answer-text"
        data-open={open || undefined}
        data-cut={(long && !open) || undefined}
        style={{ maxHeight: open ? messageMax : FOLDED_LINES * ISLAND.messageLineH }}
      >
        <p ref={words} style={{ width }}>
          {text}
        </p>
      </div>
      {(long || open) && (
        <button type="button" className="ov-more" onClick={() => bridge.setMessage(!open)}>
          {overlayText(lang, open ? 'overlay.less' : 'overlay.more')}
        </button>
      )}
    </div>
  );
}
