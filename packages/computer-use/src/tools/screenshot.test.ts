/*
 * Checks the screenshot tool without a real display: spies replace the primary display and the
 * capturer's list of screens, and blank bitmaps of a chosen size serve as pictures. Before each
 * test, a display of 360 × 225 points at scale factor 2 is set up; tests that need something else
 * replace the spies' answers.
 */
import { desktopCapturer, nativeImage, screen } from 'electron';
import { beforeEach, expect, test, vi } from 'vitest';
import { takeScreenshot } from './screenshot';
import { windowsName } from './system-info';

function showScreen(width: number, height: number, scaleFactor: number): void {
  const display = { ...screen.getPrimaryDisplay(), size: { width, height }, scaleFactor };
  vi.spyOn(screen, 'getPrimaryDisplay').mockReturnValue(display);
  // Sources deliver physical pixels, while the display's size is in points: 360 × 225 at factor 2
  // needs a bitmap of 720 × 450, with four bytes per pixel.
  const size = { width: width * scaleFactor, height: height * scaleFactor };
  const thumbnail = nativeImage.createFromBitmap(Buffer.alloc(size.width * size.height * 4), size);
  // The wrong screen comes first and is empty, so taking the first source instead of matching the
  // id would end in a refusal.
  vi.spyOn(desktopCapturer, 'getSources').mockResolvedValue([
    { display_id: 'other', thumbnail: nativeImage.createEmpty() },
    { display_id: `${display.id}`, thumbnail },
  ] as Electron.DesktopCapturerSource[]);
}

beforeEach(() => showScreen(360, 225, 2));

test.each([
  ['the whole screen', undefined, { width: 360, height: 225 }],
  ['a part', { x: 50, y: '25', w: 200, h: 150 }, { width: 200, height: 150 }],
  ['a part that leaves the screen', { x: 340, y: 0, w: 100, h: 10 }, { width: 20, height: 10 }],
  ['half a region', { x: 100, y: 50, w: 400 }, { width: 360, height: 225 }],
])('%s is taken in screen points', async (_what, region, size) => {
  const shot = await takeScreenshot(region);
  expect(shot).toMatchObject({ ...size, scale: 1, screen_width: 360, mime_type: 'image/jpeg' });
  expect(nativeImage.createFromBuffer(Buffer.from(shot.data, 'base64')).getSize()).toEqual(size);
});

test('the picture of a large screen is scaled down and says by how much', async () => {
  // 1960 points shrink to 1568 pixels, which is 1.25 points per pixel, and 40 / 1.25 = 32.
  showScreen(1960, 40, 1);
  expect(await takeScreenshot(null)).toMatchObject({ width: 1568, height: 32, scale: 1.25 });
});

test('a missing picture and a region outside the screen are errors', async () => {
  vi.spyOn(desktopCapturer, 'getSources').mockResolvedValue([]);
  await expect(takeScreenshot(null)).rejects.toThrow('Kein Bildschirmbild verfügbar');
  await expect(takeScreenshot({ x: 360, y: 0, w: 5, h: 5 })).rejects.toThrow('außerhalb');
});

test.each([
  ['10.0.22000', 'Windows 11'],
  ['10.0.19045', 'Windows 10'],
  ['6.3.9600', 'Windows'],
])('the system release %s is called %s', (release, name) => expect(windowsName(release)).toBe(name));
