/*
 * Draws a frame around a screen area and a label with the agent's mascot beside it. The label
 * renders without a position first, then a layout effect measures its width and writes the result
 * of `labelAt` into its style before the browser paints.
 */
import type { StageAgent, StageRect, StageSurroundings } from '@shared/ipc/kinds/stage';
import { useLayoutEffect, useRef } from 'react';
import { Mascot } from './bubble';
import type { HighlightElement } from './elements';
import { overlaps } from './place';

const LABEL_H = 24;
const GAP = 8;

/** Places the label above the frame, or below it if there is no room, or else within it. */
function labelAt(rect: StageRect, w: number, { size, reserved, capsule }: StageSurroundings) {
  // On a 1000 pixel wide screen, a 120 pixel wide label wanted at x 950 moves to 872. `Math.max`
  // comes last, so a label that is too wide keeps its left edge visible.
  const x = Math.max(GAP, Math.min(rect.x, size.width - w - GAP));
  // A frame at y 20 gives -12 for the place above, so the label moves below the frame.
  const ys = [rect.y - LABEL_H - GAP, rect.y + rect.h + GAP];
  const isFree = (y: number) =>
    y >= 0 &&
    y + LABEL_H <= size.height &&
    ![...reserved, ...(capsule ? [capsule] : [])].some((area) => overlaps({ x, y, w, h: LABEL_H }, area));
  return { left: `${x}px`, top: `${ys.find(isFree) ?? rect.y + GAP}px` };
}

export function Highlight({
  el: { rect, label, tone },
  agent,
  around,
}: {
  el: HighlightElement;
  agent: StageAgent;
  around: StageSurroundings;
}) {
  const name = useRef<HTMLDivElement>(null);
  // Runs before the bubbles are placed, because they avoid the label.
  useLayoutEffect(() => {
    const { style, offsetWidth } = name.current!;
    Object.assign(style, labelAt(rect, offsetWidth, around));
  });
  const frame = { left: rect.x, top: rect.y, width: rect.w, height: rect.h };
  return (
    <>
      <div className="os-frame" data-tone={tone} style={frame} />
      <div ref={name} className="os-label" data-tone={tone}>
        <Mascot agent={agent} size={16} />
        <span>{label || agent.name}</span>
      </div>
    </>
  );
}
