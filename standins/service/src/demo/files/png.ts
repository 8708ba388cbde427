/*
 * Paints the demo pictures by calculating each pixel from its coordinates, without image files.
 * `draw` calls a colour function for the pixels one after the other and hands the result to
 * `encodePng`. The pictures differ in size and in that function, where the first matching
 * condition decides, so shapes in front have to be tested before the background.
 */
import { encodePng } from 'desktop-standin/png';

// Reads `Math` only once, because each access is slow in the environment of page tests.
const { abs, exp, hypot, max, min, round, sin } = Math;

type Rgb = readonly [number, number, number];

/**
 * Limits `t` to 0 to 1, so callers may pass distances that go beyond the ends. The result
 * therefore stays between the two colours and fits into a byte.
 */
const mix = (a: Rgb, b: Rgb, t: number): Rgb => {
  const k = min(1, max(0, t));
  return [a[0] + (b[0] - a[0]) * k, a[1] + (b[1] - a[1]) * k, a[2] + (b[2] - a[2]) * k];
};

function draw(width: number, height: number, colour: (x: number, y: number) => Rgb): Buffer {
  // Filling with 255 makes the picture opaque, because the loop below writes just the first three
  // of a pixel's four bytes.
  const data = new Uint8Array(width * height * 4).fill(255);
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) data.set(colour(x, y).map(round), (y * width + x) * 4);
  }
  return encodePng({ width, height, data });
}

/** Draws a lamp on a shelf in the evening. */
export function lampPicture(): Buffer {
  const [width, height] = [960, 640];
  const wall: Rgb = [38, 44, 58];
  const glow: Rgb = [255, 196, 112];
  return draw(width, height, (x, y) => {
    // Is 1 at the point (480, 300) and fades smoothly in all directions.
    const light = exp(-(((x - 480) / 330) ** 2 + ((y - 300) / 250) ** 2));
    // Half the width of the shade, which grows downwards: 70 at y = 170 and about 175 at y = 340.
    const half = 70 + (y - 170) * 0.62;
    if (y > 170 && y < 340 && abs(x - 480) < half) {
      return mix([236, 142, 74], [255, 236, 196], 1 - abs(x - 480) / half);
    }
    if (y >= 340 && y < 500 && abs(x - 480) < 7) return [196, 160, 98];
    if (y >= 490 && y < 508 && abs(x - 480) < 82) return [170, 134, 80];
    // The remainder pattern brightens a few pixels a little, which gives the shelf a grain without
    // random numbers, so the picture is the same each time.
    if (y >= 508) return mix([92, 62, 44], glow, light * 0.7 + ((x * 7 + y * 3) % 23 < 2 ? 0.04 : 0));
    return mix(wall, glow, light * 0.82);
  });
}

/** Draws a river in the morning, with hills and the sun's reflection. */
export function riverPicture(): Buffer {
  const [width, height] = [1200, 675];
  return draw(width, height, (x, y) => {
    // The two waves add up to at most 52, so the line stays between 248 and 352 and never drops
    // below the edge of the water at 352.
    const hill = 300 - 34 * sin(x / 170) - 18 * sin(x / 61 + 1);
    const sun = hypot(x - 830, y - 190);
    if (y < hill) return sun < 46 ? [255, 240, 206] : mix([255, 190, 140], [112, 156, 196], (sun - 46) / 560);
    if (y < 352) return mix([62, 92, 88], [38, 62, 66], (y - hill) / 60);
    // The reflection widens towards the viewer, and the nested waves break it into uneven stripes.
    const shine = abs(x - 830) < 40 + (y - 352) * 0.35 && sin(y / 3 + sin(x / 24) * 2) > 0.1;
    return shine ? [255, 206, 158] : mix([92, 132, 152], [30, 58, 78], (y - 352) / 320);
  });
}

/** Draws a lamp shade in one colour, lit from inside. */
export function shadePicture(colour: Rgb): Buffer {
  const [width, height] = [400, 300];
  return draw(width, height, (x, y) => {
    const half = 52 + (y - 70) * 0.42;
    if (y > 70 && y < 220 && abs(x - 200) < half) {
      // Brightest at (200, 160), where three quarters of the warm light are mixed in. Further out
      // the share falls, and `mix` stops it at 0.
      return mix(colour, [255, 240, 208], 0.75 - hypot((x - 200) / 110, (y - 160) / 120) * 0.7);
    }
    if (y >= 220 && abs(x - 200) < 4) return [150, 122, 78];
    return mix([40, 42, 50], colour, exp(-(((x - 200) / 170) ** 2 + ((y - 150) / 130) ** 2)) * 0.45);
  });
}
