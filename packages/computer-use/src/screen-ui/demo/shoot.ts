import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { BrowserWindow } from 'electron';

/** Saves pictures of all windows as their pages render them, which needs no permission to record the screen. */
export async function shoot(tag: string): Promise<void> {
  const folder = process.env.ZAVI_BOLM_DEMO_SHOTS;
  if (!folder) return;
  await mkdir(folder, { recursive: true });
  const windows = BrowserWindow.getAllWindows().filter((window) => window.isVisible());
  for (const [at, window] of windows.entries()) {
    const { x, y, width, height } = window.getBounds();
    const title = window.getTitle().replace(/\W+/g, '_');
    const picture = await window.webContents.capturePage();
    await writeFile(join(folder, `${tag}-${at}-${title}-${x}_${y}_${width}x${height}.png`), picture.toPNG());
  }
}
