/*
 * Guards the palettes in two ways: the colour pairs in `PAIRS` must reach their minimum contrast
 * in both schemes of each palette, and the generated style sheet must match the stored one.
 * Contrast follows the WCAG formula, built on relative luminance.
 */
import { expect, it } from 'vitest';
import { PALETTE_IDS, PALETTES, type PaletteColors, paletteCss } from './palettes';

/**
 * Needs the form `#rrggbb`: the offsets 1, 3 and 5 skip the `#` and read two digits each.
 */
function luminance(hex: string): number {
  const [r, g, b] = [1, 3, 5].map((i) => {
    const c = Number.parseInt(hex.slice(i, i + 2), 16) / 255;
    return c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!;
}

/**
 * Sorting makes the order of the arguments irrelevant. Equal colours give 1; black and white give
 * (1 + 0.05) / (0 + 0.05) = 21.
 */
function contrast(a: string, b: string): number {
  const [hi, lo] = [luminance(a), luminance(b)].sort((x, y) => y - x);
  return (hi! + 0.05) / (lo! + 0.05);
}

const GROUNDS = ['bg', 'bgSidebar', 'bgActive', 'bgRaised', 'bgSunken'] as const;

// [foreground, backgrounds, minimum contrast]
const PAIRS: [keyof PaletteColors, readonly (keyof PaletteColors)[], number][] = [
  ['text', GROUNDS, 7],
  ['text2', [...GROUNDS, 'accentSoft'], 4.5],
  ['text3', GROUNDS, 4.5],
  ['accentText', [...GROUNDS, 'accentSoft'], 4.5],
  ['accentInk', ['accent'], 4.5],
  ['borderStrong', ['bg', 'bgRaised', 'bgSunken'], 3],
  ['accent', ['bg', 'bgRaised'], 3],
];

it('keeps every text and control readable in every palette', () => {
  const weak: string[] = [];
  for (const id of PALETTE_IDS)
    for (const scheme of ['light', 'dark'] as const) {
      const colors = PALETTES[id][scheme];
      for (const [front, grounds, least] of PAIRS)
        for (const ground of grounds) {
          const ratio = contrast(colors[front], colors[ground]);
          if (ratio < least) weak.push(`${id} ${scheme}: ${front} on ${ground} ${ratio.toFixed(2)}`);
        }
    }
  // Comparing the whole list makes one run report each weak pair, not just the first.
  expect(weak).toEqual([]);
});

it('generates exactly the style sheet that the kit contains', async () => {
  await expect(paletteCss()).toMatchFileSnapshot('../styles/palettes.css');
});
