import type { NotchArea, Size } from '@shared/capsule/shape';
import type { IslandDevice } from '@shared/ipc/kinds/island';
import type { Rectangle } from 'electron';

/** The size of the island's window, with room for the widest and the tallest panel and their shadows. */
const STAGE: Size = { width: 500, height: 310 };

/** Where the person wants the island. With `edge`, push-to-talk's cat takes its place. */
export type PlaceChoice = 'notch' | 'top' | 'corner' | 'edge' | 'off';

export interface IslandPlace {
  device: IslandDevice;
  stage: Size;
  notch?: Size;
  /** The window's position and size on the screen. */
  bounds: Rectangle;
}

interface PlaceInput {
  choice: PlaceChoice;
  display: { bounds: Rectangle; workArea: Rectangle };
  notch: NotchArea | null;
  /** Where the capsule is, if it is at the top of this display. */
  capsule: Rectangle | null;
  mac: boolean;
}

export function islandPlace({ choice, display, notch, capsule, mac }: PlaceInput): IslandPlace {
  const { bounds, workArea } = display;
  const centre = bounds.x + bounds.width / 2;
  const at = (x: number, y: number) => ({ x: Math.round(x), y: Math.round(y), ...STAGE });
  if (choice === 'corner')
    return {
      device: 'corner',
      stage: STAGE,
      bounds: at(workArea.x + workArea.width - STAGE.width, workArea.y + workArea.height - STAGE.height),
    };
  if (notch && choice !== 'top' && !capsule) {
    const middle = bounds.x + (notch.left + notch.right) / 2;
    return {
      device: 'notch',
      stage: STAGE,
      notch: { width: notch.right - notch.left, height: notch.height },
      bounds: at(middle - STAGE.width / 2, bounds.y),
    };
  }
  const below = capsule ? capsule.y + capsule.height : 0;
  return {
    device: mac ? 'flat' : 'win',
    stage: STAGE,
    bounds: at(centre - STAGE.width / 2, Math.max(workArea.y, below)),
  };
}
