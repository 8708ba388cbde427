/*
 * Turns a region in screen points into a base64 JPEG. The region is checked and clipped against
 * the main display before anything is captured. The capture arrives in physical pixels, so the
 * part is converted to pixels for cropping and then resized to one pixel per point, or fewer if it
 * is too large. Failures on the way become refusals with a German and an English text.
 */
import { app, desktopCapturer, nativeImage, screen } from 'electron';
import { withoutFloatingWindows } from '../floating/floating-window';
import { IS_MAC } from '../platform';
import { asRefusal, Refusal } from '../refusal';
import { numberOf } from '../values';

/** The longest side in pixels. AI models scale larger pictures down anyway. */
const MAX_EDGE = 1568;
const JPEG_QUALITY = 80;

const HINT = IS_MAC
  ? ' -- fehlt die Berechtigung „Bildschirmaufnahme“ für Zavi Bolm?'
  : ' -- ist der Bildschirm gesperrt oder läuft eine Sicherheitsabfrage?';

/**
 * Takes a picture of the main display or a part of it. One pixel is one screen point. If the picture had to be scaled
 * down, one pixel is `scale` points.
 */
export async function takeScreenshot(region: unknown) {
  const display = screen.getPrimaryDisplay();
  const { width, height } = display.size;
  const part = partOf(region, display.size) ?? { x: 0, y: 0, width, height };
  const picture = await capture(display);
  // Pixels per point, measured on the picture itself because it need not have exactly the
  // requested size. 720 pixels for 360 points give 2.
  const density = picture.getSize().width / width;

  // Capped at 1, so small parts are never enlarged. A part 1960 points wide gets 0.8 and ends up
  // 1568 wide.
  const factor = Math.min(1, MAX_EDGE / Math.max(part.width, part.height));
  // At least one pixel must remain: a strip of 4000 × 1 has the factor 0.392, and its height would
  // round to 0.
  const size = {
    width: Math.max(1, Math.round(part.width * factor)),
    height: Math.max(1, Math.round(part.height * factor)),
  };
  const jpeg = picture
    .crop({
      x: Math.round(part.x * density),
      y: Math.round(part.y * density),
      width: Math.round(part.width * density),
      height: Math.round(part.height * density),
    })
    .resize({ ...size, quality: 'good' })
    .toJPEG(JPEG_QUALITY);
  // To get from a pixel to a screen point, multiply by `scale` and add the part's origin: pixel
  // 100 at scale 1.25 in a part that starts at x = 50 is point 175.
  return {
    data: jpeg.toString('base64'),
    mime_type: 'image/jpeg',
    ...size,
    scale: Math.round((part.width / size.width) * 1000) / 1000,
    screen_width: width,
    screen_height: height,
  };
}

async function capture({ id, size, scaleFactor }: Electron.Display): Promise<Electron.NativeImage> {
  const pixels = {
    width: Math.round(size.width * scaleFactor),
    height: Math.round(size.height * scaleFactor),
  };
  // Outside the packaged application, a file can replace the capture. It is stretched to the
  // display's pixel size, so that the density comes out as with a real picture.
  const test = !app.isPackaged && process.env.ZAVI_BOLM_OS_TEST_SCREENSHOT;
  if (test) return nativeImage.createFromPath(test).resize(pixels);
  const screens = await withoutFloatingWindows(() =>
    desktopCapturer.getSources({ types: ['screen'], thumbnailSize: pixels }),
  ).catch((error) => {
    const { message } = asRefusal(error);
    throw new Refusal(`Kein Bildschirmbild (${message})${HINT}`, `No picture of the screen (${message}).`);
  });
  // Falls back to the first screen if no source carries the display's id.
  const picture = (screens.find((one) => one.display_id === `${id}`) ?? screens[0])?.thumbnail;
  if (!picture || picture.isEmpty())
    throw new Refusal(`Kein Bildschirmbild verfügbar${HINT}`, 'No picture of the screen.');
  return picture;
}

/** Returns the requested part of the screen, or null for the whole screen if one of the four numbers is missing. */
function partOf(region: unknown, screen: Electron.Size): Electron.Rectangle | null {
  const given = (region ?? {}) as Record<'x' | 'y' | 'w' | 'h', unknown>;
  // Missing or unreadable values become NaN here, which selects the whole screen below.
  const [x, y, w, h] = [given.x, given.y, given.w, given.h].map((value) => Math.round(numberOf(value)));
  if (![x, y, w, h].every(Number.isFinite)) return null;
  const left = Math.max(0, x!);
  const top = Math.max(0, y!);
  if (left >= screen.width || top >= screen.height)
    throw new Refusal(
      `region liegt außerhalb des Bildschirms (${screen.width} × ${screen.height})`,
      `region lies outside the screen (${screen.width} × ${screen.height})`,
    );
  // Clips at the right and bottom edges: x = 340 and w = 100 on 360 points leave 20. A width or
  // height of zero or less becomes 1.
  return {
    x: left,
    y: top,
    width: Math.max(1, Math.min(w!, screen.width - left)),
    height: Math.max(1, Math.min(h!, screen.height - top)),
  };
}
