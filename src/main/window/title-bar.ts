/** The colours of the buttons in the Windows title bar. */
import { type BrowserWindow, nativeTheme } from 'electron';
import { getBolmWindow } from './current';

export const TITLE_BAR_HEIGHT = 40;

type Colors = { color: string; symbolColor: string };

const LIGHT: Colors = { color: '#f1f2f5', symbolColor: '#1c1f26' };
const DARK: Colors = { color: '#0b0c0f', symbolColor: '#e6e8ec' };
const isColor = (value: string) => /^#[0-9a-f]{6}$/i.test(value);

// The colours that the page has sent. They replace those of the system's theme.
let reported: Colors | undefined;

export function titleBarOverlay(): Colors & { height: number } {
  const { color, symbolColor } = reported ?? (nativeTheme.shouldUseDarkColors ? DARK : LIGHT);
  return { color, symbolColor, height: TITLE_BAR_HEIGHT };
}

export function colorTitleBar(window: BrowserWindow, { color, symbolColor }: Colors): void {
  if (!isColor(color) || !isColor(symbolColor)) return;
  reported = { color, symbolColor };
  paint(window);
}

export function followSystemColors(): void {
  nativeTheme.on('updated', () => {
    const window = getBolmWindow();
    if (window && !reported) paint(window);
  });
}

function paint(window: BrowserWindow): void {
  try {
    window.setTitleBarOverlay(titleBarOverlay());
  } catch {
    // The window of a call has no title bar overlay that could be coloured.
  }
}
