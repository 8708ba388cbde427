/*
 * Paints a simulated desktop into a pixel buffer and encodes it as PNG. Positions are given in
 * full screen pixels, and the inner helper scales and clips them for the requested width. Later
 * boxes cover earlier ones, so their order matters, and the pointer comes last.
 */
import { encodePng } from 'desktop-standin/png';

type Rgb = readonly [number, number, number];

export interface ScreenLook {
  width: number;
  height: number;
  pointer: { x: number; y: number; down: boolean };
  /** The number of typed characters. */
  written: number;
}

/** Draws an agent's screen: a browser, the pointer, and a line as long as the typed text. */
export function screenPicture({ width, height, pointer, written }: ScreenLook, shownWidth: number): Buffer {
  // Pictures are shrunk but never enlarged: a 1440 pixel screen shown at 720 gets a scale of 0.5.
  const scale = Math.min(1, shownWidth / width);
  const [wide, high] = [Math.round(width * scale), Math.round(height * scale)];
  // Filling with 255 also makes each pixel opaque, since box never writes the fourth byte.
  const data = new Uint8Array(wide * high * 4).fill(255);
  const box = (x: number, y: number, w: number, h: number, [r, g, b]: Rgb) => {
    // Clipping keeps a pointer near the edge from spilling into the next row of pixels.
    const [left, right] = [x, x + w].map((at) => Math.max(0, Math.min(wide, Math.round(at * scale))));
    const [top, bottom] = [y, y + h].map((at) => Math.max(0, Math.min(high, Math.round(at * scale))));
    for (let row = top!; row < bottom!; row += 1) {
      for (let at = (row * wide + left!) * 4; at < (row * wide + right!) * 4; at += 4) {
        data[at] = r;
        data[at + 1] = g;
        data[at + 2] = b;
      }
    }
  };
  box(0, 0, width, height, [74, 96, 122]);
  box(80, 60, width - 160, height - 120, [250, 250, 252]);
  box(80, 60, width - 160, 44, [226, 230, 236]);
  for (const n of [0, 1, 2]) box(100 + n * 24, 76, 12, 12, [180, 186, 196]);
  box(240, 72, width - 480, 20, [255, 255, 255]);
  box(140, 150, 420, 30, [60, 72, 96]);
  for (const n of [0, 1, 2, 3]) box(140, 210 + n * 28, 620 - n * 70, 12, [204, 210, 220]);
  box(140, 360, 560, 44, [232, 236, 243]);
  // Each character adds 12 pixels, so 14 characters give 168, and from 44 on the line stays at
  // 520.
  box(156, 374, Math.min(520, written * 12), 16, [60, 72, 96]);
  box(140, 430, 150, 44, [52, 110, 210]);
  box(pointer.x - 7, pointer.y - 7, 14, 14, pointer.down ? [208, 52, 44] : [20, 22, 28]);
  return encodePng({ width: wide, height: high, data });
}
