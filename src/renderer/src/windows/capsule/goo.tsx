import type { GooFrame } from '@shared/capsule/payload';

/** Draws the black drop that reaches from the capsule's home, at the screen's top edge, towards the dragged capsule. */
export function Goo({ frame }: { frame: GooFrame }) {
  return (
    <svg className="ov-goo" width={frame.window.width} height={frame.window.height} aria-hidden="true">
      <path d={gooPath(frame)} />
    </svg>
  );
}

const ROUND = 22;

/** Returns the path of a drop that hangs from the middle of `island` and leans towards the capsule's nearer corner. */
function gooPath({ island, capsule, t, corner }: GooFrame): string {
  const middle = island.x + island.width / 2;
  const half = (island.width / 2) * (0.3 + 0.5 * t);
  const towards = corner === 'left' ? capsule.x + ROUND : capsule.x + capsule.width - ROUND;
  const within = Math.min(Math.max(middle, capsule.x + ROUND), capsule.x + capsule.width - ROUND);
  // If the capsule is right below, the drop hangs straight down.
  const goal = { x: within === middle ? middle : towards, y: capsule.y + 6 };
  const tip = {
    x: middle + (goal.x - middle) * t,
    y: island.y + (goal.y - island.y) * Math.min(1, 0.25 + t),
  };
  const thick = 8 + 22 * t;
  const [top, bend] = [island.y, island.y + (tip.y - island.y) * 0.35];
  return [
    `M${middle - half} ${top}`,
    `C${middle - half * 0.4} ${top} ${tip.x - thick} ${bend} ${tip.x - thick} ${tip.y}`,
    `A${thick} ${thick} 0 0 0 ${tip.x + thick} ${tip.y}`,
    `C${tip.x + thick} ${bend} ${middle + half * 0.4} ${top} ${middle + half} ${top}`,
    'Z',
  ].join('');
}
