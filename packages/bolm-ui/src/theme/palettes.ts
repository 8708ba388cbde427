/** The colours of a palette in the light or the dark scheme, as `#rrggbb`. */
export interface PaletteColors {
  bg: string;
  bgSidebar: string;
  bgActive: string;
  bgRaised: string;
  bgSunken: string;
  text: string;
  text2: string;
  text3: string;
  border: string;
  borderStrong: string;
  accent: string;
  /**
   * Drawn on a ground of `accent`; the test requires a contrast of 4.5 between the two.
   */
  accentInk: string;
  /**
   * Serves as a ground: the test checks `text2` and `accentText` on it.
   */
  accentSoft: string;
  accentText: string;
}

/**
 * The order matters: `paletteCss` writes the first palette to the plain `:root` block, which
 * applies when no other palette is selected. `currentPalette` names its fallback `graphit` itself,
 * so a different first id would make the two disagree.
 */
export const PALETTE_IDS = ['graphit', 'mitternacht', 'kreide', 'mono', 'sand', 'daemmerung'] as const;
export type PaletteId = (typeof PALETTE_IDS)[number];

type Row = readonly string[];
/**
 * Gives the colours in ROWS their names by position and sets the order of the declarations in the
 * style sheet. Inserting or moving a name needs the same change in all twelve rows. `satisfies`
 * rejects unknown names, but does not notice a missing one.
 */
const MEMBERS = [
  'bg',
  'bgSidebar',
  'bgActive',
  'bgRaised',
  'bgSunken',
  'text',
  'text2',
  'text3',
  'border',
  'borderStrong',
  'accent',
  'accentInk',
  'accentSoft',
  'accentText',
] as const satisfies readonly (keyof PaletteColors)[];

// One row per scheme, in the order of MEMBERS, so that palettes are easy to compare.
// biome-ignore format: a table
const ROWS: Record<PaletteId, { light: Row; dark: Row }> = {
  graphit: {
    light: ['#fbfcfd', '#e3e6ec', '#ffffff', '#ffffff', '#f0f2f6', '#14161b', '#424752', '#5a606c', '#dde1e8', '#868c99', '#2346d3', '#ffffff', '#e5eafd', '#2040c4'],
    dark: ['#17181b', '#24262b', '#303339', '#202226', '#0f1012', '#f0f1f4', '#bdc1ca', '#979ca8', '#2b2d33', '#717683', '#4666f0', '#ffffff', '#1e284b', '#a9baff'],
  },
  mitternacht: {
    light: ['#fbfcff', '#dfe4f1', '#ffffff', '#ffffff', '#eff2fa', '#0f1730', '#3b4564', '#545e7d', '#dbe1ef', '#808ba7', '#507200', '#ffffff', '#e8f3c9', '#456300'],
    dark: ['#0f1420', '#060911', '#1a2234', '#182034', '#0a0e18', '#eaeefa', '#b5bed5', '#8e98b3', '#232c42', '#66738f', '#c3f23c', '#141a05', '#263110', '#c9f25a'],
  },
  kreide: {
    light: ['#ffffff', '#f5f5f3', '#ffffff', '#ffffff', '#f7f7f5', '#1a1a1c', '#49494c', '#656569', '#e7e7e4', '#88888b', '#c2184f', '#ffffff', '#fde8ef', '#b01447'],
    dark: ['#1b1b1c', '#131314', '#272728', '#262627', '#121213', '#f4f4f2', '#c4c4c2', '#a0a09e', '#313132', '#797978', '#d0316a', '#ffffff', '#3b1a26', '#ff9fbd'],
  },
  mono: {
    light: ['#ffffff', '#ebebeb', '#ffffff', '#ffffff', '#f4f4f4', '#0a0a0a', '#404040', '#5c5c5c', '#dedede', '#828282', '#0a0a0a', '#ffffff', '#e8e8e8', '#0a0a0a'],
    dark: ['#151515', '#000000', '#222222', '#202020', '#0c0c0c', '#f5f5f5', '#bfbfbf', '#999999', '#2c2c2c', '#757575', '#f5f5f5', '#0a0a0a', '#303030', '#ffffff'],
  },
  sand: {
    light: ['#fdfbf7', '#ebe4d8', '#fffdf9', '#fffefb', '#f5f0e6', '#26201a', '#4f463b', '#655a4c', '#e3dbcb', '#8f8475', '#a8431f', '#ffffff', '#f8e6dc', '#973a19'],
    dark: ['#1c1916', '#0f0d0b', '#2a2621', '#2a2621', '#14110f', '#f3ede4', '#cbc1b3', '#a69b8e', '#37312b', '#82776b', '#b9512e', '#ffffff', '#3d2418', '#f2a985'],
  },
  daemmerung: {
    light: ['#fcfbfd', '#e6e3eb', '#ffffff', '#ffffff', '#f3f1f6', '#1c1921', '#47424d', '#5f5968', '#e0dce6', '#88828f', '#6b41c4', '#ffffff', '#eee8fb', '#5f38b3'],
    dark: ['#1a191d', '#0a090c', '#26242b', '#25232a', '#121114', '#f1eff5', '#c1bcca', '#9d97a8', '#302d36', '#787284', '#7d55d8', '#ffffff', '#2c2343', '#c6afff'],
  },
};

/**
 * Pairs each name with the colour at the same index: the light row of `graphit` gives `bg`
 * `#fbfcfd` and `bgSidebar` `#e3e6ec`. The cast hides a row that is too short from the compiler;
 * its last names would be undefined.
 */
function colorsOf(row: Row): PaletteColors {
  return Object.fromEntries(MEMBERS.map((name, i) => [name, row[i]])) as unknown as PaletteColors;
}

export const PALETTES = Object.fromEntries(
  PALETTE_IDS.map((id) => [id, { light: colorsOf(ROWS[id].light), dark: colorsOf(ROWS[id].dark) }]),
) as Record<PaletteId, { light: PaletteColors; dark: PaletteColors }>;

/**
 * Puts a hyphen before each capital and each digit: `bgSidebar` becomes `bg-sidebar`, and `text2`
 * becomes `text-2`.
 */
const kebab = (name: string) => name.replace(/[A-Z0-9]/g, (c) => `-${c.toLowerCase()}`);

/** Returns the content of `styles/palettes.css`. As a static file, it is loaded before the first paint. */
export function paletteCss(): string {
  const blocks = PALETTE_IDS.map((id, i) => {
    const { light, dark } = PALETTES[id];
    // `light-dark()` picks by the `color-scheme` in effect, so one block per palette covers both
    // schemes.
    const lines = MEMBERS.map((name) => `  --bw-${kebab(name)}: light-dark(${light[name]}, ${dark[name]});`);
    // The attribute makes the selector more specific than plain `:root`, so a selected palette
    // overrides the default one. The first palette has no selector of its own:
    // `data-palette="graphit"` matches only the plain block.
    return `:root${i === 0 ? '' : `[data-palette="${id}"]`} {\n${lines.join('\n')}\n}\n`;
  });
  // The test compares this text exactly, so even a change of white space here requires writing the
  // style sheet again.
  return `/* Written from theme/palettes.ts by its test: run vitest with -u after a change there. */\n\n${blocks.join('\n')}`;
}
