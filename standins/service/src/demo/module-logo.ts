/**
 * Builds a module's logo as a complete SVG string from a symbol's key and a colour. The table
 * holds path data for a 24 by 24 grid; `moduleLogo` looks a path up, fills a rounded square with
 * the colour and strokes the path on top. The symbol is scaled to 24 × 0.7 = 16.8 units, and the
 * shift of 3.6 leaves the same margin on either side.
 */
const SHAPES = {
  bag: 'M6 8h12l1 12H5zM9 8V6a3 3 0 0 1 6 0v2',
  bell: 'M6 16V11a6 6 0 0 1 12 0v5l2 2H4zM10 20h4',
  book: 'M5 5h6a1 1 0 0 1 1 1v13a2 2 0 0 0-2-1H5zM19 5h-6a1 1 0 0 0-1 1v13a2 2 0 0 1 2-1h5z',
  calendar: 'M5 7h14v12H5zM5 11h14M9 4v4M15 4v4',
  camera: 'M4 8h4l2-2h4l2 2h4v11H4zM12 10a3 3 0 1 0 0 6 3 3 0 0 0 0-6z',
  chart: 'M6 19v-6M12 19V5M18 19v-9',
  chat: 'M5 5h14v11h-7l-4 3v-3H5z',
  cloud: 'M7 18a4 4 0 0 1 0-8 5 5 0 0 1 10 0 4 4 0 0 1 0 8z',
  code: 'M9 8l-4 4 4 4M15 8l4 4-4 4',
  coin: 'M12 5a7 7 0 1 0 0 14 7 7 0 0 0 0-14zM12 9v6M10 12h4',
  key: 'M9 9a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM12 11l7-6M16 7l2 2',
  letter: 'M4 7h16v11H4zM4 8l8 6 8-6',
  table: 'M5 5h14v14H5zM5 10h14M10 10v9',
  ticket: 'M4 8h16v3a1 1 0 0 0 0 2v3H4v-3a1 1 0 0 0 0-2z',
  truck:
    'M3 7h11v9H3zM14 10h4l3 3v3h-7zM7 16a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM17 16a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
} as const;

/**
 * Derived from the table's keys, so a new symbol only needs an entry there, and an unknown key
 * fails to compile.
 */
export type LogoShape = keyof typeof SHAPES;

/** Returns a module's logo: a white symbol on the provider's colour. */
export const moduleLogo = (shape: LogoShape, color: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><rect width="24" height="24" rx="6" fill="${color}"/><path d="${SHAPES[shape]}" transform="translate(3.6 3.6) scale(.7)" fill="none" stroke="#fff" stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round"/></svg>`;
