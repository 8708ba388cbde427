import { PALETTE_IDS, type PaletteId } from './palettes';

export type ColorMode = 'light' | 'dark' | 'system';

/** Zoom factors of the five font sizes. The second one is the normal size. */
const FONT_SCALES = [0.9, 1, 1.1, 1.25, 1.4] as const;
const DEFAULT_FONT_STEP = 1;

const KEYS = { palette: 'bolm.palette', mode: 'bolm.mode', font: 'bolm.fontSize' };

function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function write(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Page storage is unavailable or full. The choice lasts until the window closes.
  }
}

const root = () => document.documentElement;

export function currentPalette(): PaletteId {
  const id = root().dataset.palette ?? read(KEYS.palette);
  return PALETTE_IDS.find((known) => known === id) ?? 'graphit';
}

export function setPalette(id: PaletteId): void {
  root().dataset.palette = id;
  write(KEYS.palette, id);
}

export function currentMode(): ColorMode {
  const mode = root().dataset.theme ?? read(KEYS.mode);
  return mode === 'light' || mode === 'dark' ? mode : 'system';
}

export function setMode(mode: ColorMode): void {
  root().dataset.theme = mode;
  write(KEYS.mode, mode);
}

/** Returns the font size as an index into FONT_SCALES. */
export function currentFontSize(): number {
  const text = root().dataset.fontSize ?? read(KEYS.font);
  const step = text === null || text === '' ? Number.NaN : Number(text);
  return Number.isInteger(step) && step >= 0 && step < FONT_SCALES.length ? step : DEFAULT_FONT_STEP;
}

export function setFontSize(step: number): void {
  const next = Math.min(FONT_SCALES.length - 1, Math.max(0, Math.round(step)));
  root().dataset.fontSize = String(next);
  write(KEYS.font, String(next));
}

/** Makes the font one step larger or smaller; 0 restores the normal size. */
export function stepFontSize(step: -1 | 0 | 1): void {
  setFontSize(step === 0 ? DEFAULT_FONT_STEP : currentFontSize() + step);
}

/** Applies the stored palette, colour mode and font size. Small windows call it again when page storage changes. */
export function applyStoredAppearance(): void {
  const marks = root().dataset;
  for (const name of ['palette', 'theme', 'fontSize'] as const) delete marks[name];
  const [palette, mode, font] = [currentPalette(), currentMode(), currentFontSize()];
  marks.palette = palette;
  marks.theme = mode;
  marks.fontSize = String(font);
}
