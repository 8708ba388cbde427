import type { Size } from '@shared/capsule/shape';
import type { IslandDevice, IslandRect } from '@shared/ipc/kinds/island';

const NOTCH: Size = { width: 186, height: 32 };
export const PANEL_WIDTH = 440;
const PILL_HEIGHT = 32;
/** The island's distance in pixels from the screen's edges when it is in a corner. */
const CORNER_GAP = 12;
const DROP_HEIGHT = 28;

interface ShapeInput {
  device: IslandDevice;
  stage: Size;
  notch?: Size;
  /** The widths of the closed island's content on the left and on the right. */
  leadW?: number;
  trailW?: number;
  panel?: { w?: number; h: number };
  open: boolean;
}

interface ShapeRect {
  x: number;
  y: number;
  w: number;
  h: number;
  r: number;
}

/** Returns the area of the island's black shape in the page's pixels, and the radius of its corners. */
export function islandShapeRect(input: ShapeInput): ShapeRect {
  const { device, stage, notch = NOTCH, leadW = 0, trailW = 0, panel, open } = input;
  const centre = stage.width / 2;
  const panelWidth = panel?.w ?? PANEL_WIDTH;
  if (device === 'notch') {
    if (!open || !panel)
      return {
        x: centre - notch.width / 2 - leadW,
        y: 0,
        w: notch.width + leadW + trailW,
        h: notch.height,
        r: 10,
      };
    const w = Math.max(panelWidth, notch.width + leadW + trailW);
    return { x: centre - w / 2, y: 0, w, h: notch.height + panel.h, r: 22 };
  }
  const between = leadW > 0 && trailW > 0 ? 2 : 0;
  const size =
    open && panel
      ? { w: panelWidth, h: panel.h + 12, r: 22 }
      : { w: Math.max(32, leadW + trailW + between + 10), h: PILL_HEIGHT, r: 16 };
  if (device === 'corner')
    return {
      x: stage.width - CORNER_GAP - size.w,
      y: stage.height - CORNER_GAP - size.h,
      ...size,
    };
  return { x: centre - size.w / 2, y: device === 'flat' ? 6 : 8, ...size };
}

/** Returns the area below the notch where the closed island shows its content if the menu bar is full. */
export const dropRect = (stage: Size, notch: Size = NOTCH, width: number): IslandRect => ({
  x: stage.width / 2 - width / 2,
  y: notch.height - 1,
  w: width,
  h: DROP_HEIGHT,
});

/** Returns the areas of the notch and of the content around it, even while that is folded away. */
export function notchZones(
  stage: Size,
  notch: Size = NOTCH,
  { leadW = 0, trailW = 0, dropW = 0 }: { leadW?: number; trailW?: number; dropW?: number },
): IslandRect[] {
  const x = stage.width / 2 - notch.width / 2;
  const h = notch.height;
  const zones: IslandRect[] = [{ x, y: 0, w: notch.width, h }];
  if (leadW > 0) zones.push({ x: x - leadW, y: 0, w: leadW, h, zone: 'wing' });
  if (trailW > 0) zones.push({ x: x + notch.width, y: 0, w: trailW, h, zone: 'wing' });
  if (dropW > 0) zones.push({ ...dropRect(stage, notch, dropW), zone: 'wing' });
  return zones;
}

/** An easing curve that starts fast and ends slowly. */
function islandSpring(t: number): number {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  return 1 - (1 + 9.2 * t) * Math.exp(-9.2 * t);
}

export const SPRING = `linear(${Array.from({ length: 25 }, (_, i) => islandSpring(i / 24).toFixed(4)).join(',')})`;
