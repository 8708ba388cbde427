import { IDLE_WIDTH, MOST_CATS, stackWidth } from '@shared/capsule/cat-stack';
import type { IslandWing } from '@shared/ipc/kinds/island';

/** Free points of the menu bar on each side of the notch. */
export interface NotchRoom {
  left: number;
  right: number;
}

/** Where the closed island covers neither menus nor icons: on its usual side, on the other one, or below the notch. */
export function islandWing({ left, right }: NotchRoom, agents: number): IslandWing {
  for (const [side, room] of [['right', right] as const, ['left', left] as const]) {
    for (let cats = Math.min(MOST_CATS, Math.max(1, agents)); cats > 0; cats -= 1) {
      const width = agents > 0 ? stackWidth(cats, agents - cats) : IDLE_WIDTH;
      if (width <= room) return { side, width, cats };
    }
  }
  return { side: 'drop', width: IDLE_WIDTH, cats: 1 };
}
