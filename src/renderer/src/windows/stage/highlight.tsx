import type { StageAgent, StageRect, StageSurroundings } from '@shared/ipc/kinds/stage';
import { Mascot } from './bubble';
import type { HighlightElement } from './elements';
import { overlaps } from './place';

const LABEL_W = 260;
const LABEL_H = 24;
const GAP = 8;

/** Above the frame, else below it, else within it. */
function labelAt(rect: StageRect, { size, reserved, capsule }: StageSurroundings) {
  const x = Math.max(GAP, Math.min(rect.x, size.width - LABEL_W - GAP));
  const ys = [rect.y - LABEL_H - GAP, rect.y + rect.h + GAP];
  const isFree = (y: number) =>
    y >= 0 &&
    y + LABEL_H <= size.height &&
    ![...reserved, ...(capsule ? [capsule] : [])].some((area) =>
      overlaps({ x, y, w: LABEL_W, h: LABEL_H }, area),
    );
  return { left: x, top: ys.find(isFree) ?? rect.y + GAP };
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
  const frame = { left: rect.x, top: rect.y, width: rect.w, height: rect.h };
  return (
    <>
      <div className="os-frame" data-tone={tone} style={frame} />
      <div className="os-label" data-tone={tone} style={labelAt(rect, around)}>
        <Mascot agent={agent} size={16} />
        <span>{label || agent.name}</span>
      </div>
    </>
  );
}
