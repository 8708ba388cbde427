import { IDLE_WIDTH, MOST_CATS, stackWidth } from '@shared/capsule/cat-stack';
import type { IslandWing } from '@shared/ipc/kinds/island';

/** Free width of the menu bar on each side of the notch, in screen points. */
export interface NotchRoom {
  left: number;
  right: number;
}

/** Returns where the closed island covers neither menus nor icons: right of the notch, left of it, or below it. */
export function islandWing({ left, right }: NotchRoom, agents: number): IslandWing {
  for (const [side, room] of [['right', right] as const, ['left', left] as const]) {
    for (let cats = Math.min(MOST_CATS, Math.max(1, agents)); cats > 0; cats -= 1) {
      const width = agents > 0 ? stackWidth(cats, agents - cats) : IDLE_WIDTH;
      if (width <= room) return { side, width, cats };
    }
  }
  return { side: 'drop', width: IDLE_WIDTH, cats: 1 };
}
