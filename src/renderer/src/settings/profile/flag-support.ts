import { readStored } from '@/lib/page-storage';
import { flagEmoji } from './language-info';

const OVERRIDES_KEY = 'bolm.dev.langPick';

/** Returns developer settings that show the picker as on systems without flags, or with a search field. */
export function readLangPickOverrides(): { noFlags?: boolean; searchFrom?: number } {
  try {
    const stored: unknown = JSON.parse(readStored(OVERRIDES_KEY) ?? '');
    return typeof stored === 'object' && stored !== null ? stored : {};
  } catch {
    return {};
  }
}

const SIZE = 32;
const OPAQUE = 100;
/** The least difference between a pixel's colour channels that counts as a colour. Black letters have none. */
const COLOURFUL = 60;
const ENOUGH = 20;

/** Draws a flag and looks for colours, because some systems draw two letters instead. */
function drawsFlags(): boolean {
  const likely = !/windows/i.test(navigator.userAgent);
  try {
    const canvas = document.createElement('canvas');
    canvas.width = SIZE;
    canvas.height = SIZE;
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) return likely;
    context.textBaseline = 'top';
    context.font = '28px "Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji", sans-serif';
    context.fillText(flagEmoji('DE'), 0, 0);
    const { data } = context.getImageData(0, 0, SIZE, SIZE);
    let colourful = 0;
    for (let at = 0; at < data.length; at += 4) {
      const [red = 0, green = 0, blue = 0, alpha = 0] = data.subarray(at, at + 4);
      if (alpha > OPAQUE && Math.max(red, green, blue) - Math.min(red, green, blue) > COLOURFUL) colourful++;
    }
    return colourful > ENOUGH;
  } catch {
    return likely;
  }
}

let supported: boolean | undefined;

export function supportsFlagEmoji(): boolean {
  if (readLangPickOverrides().noFlags) return false;
  supported ??= drawsFlags();
  return supported;
}
