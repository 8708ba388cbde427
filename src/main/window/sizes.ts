import type { Rectangle, Size } from 'electron';

export const NORMAL_MINIMUM = { width: 760, height: 520 };
const AUTH_SIZE = { width: 460, height: 700 };

const within = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high));

export const overlaps = (a: Rectangle, b: Rectangle): boolean =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/** Returns bounds of the sign-in size, or another one, centred on the given bounds but inside the work area. */
export function authBounds(around: Rectangle, workArea: Rectangle, size: Size = AUTH_SIZE): Rectangle {
  const width = Math.min(size.width, workArea.width);
  const height = Math.min(size.height, workArea.height);
  const x = around.x + around.width / 2 - width / 2;
  const y = around.y + around.height / 2 - height / 2;
  return {
    x: Math.round(within(x, workArea.x, workArea.x + workArea.width - width)),
    y: Math.round(within(y, workArea.y, workArea.y + workArea.height - height)),
    width,
    height,
  };
}

/** Returns positions for the window buttons of macOS, which are larger from version 26 on. */
export function macButtons(systemVersion: string) {
  const [size, span] = Number.parseInt(systemVersion, 10) >= 26 ? [16, 62] : [12, 52];
  return {
    // Centred on a header row of 44 pixels below a margin of 8.
    position: { x: 16, y: 30 - size / 2 },
    railWidth: Math.max(72, 2 * 16 + span),
    /** Position in the call's window, which has the same header row without the margin. */
    inCall: { x: 14, y: 22 - size / 2 },
  };
}
