// `node resources/draw-icons.mjs` converts the SVGs in `art` to the PNGs in this folder.
import { readFile, writeFile } from 'node:fs/promises';
import { chromium } from 'playwright-core';

/**
 * Resolves names against this script's folder, so the working directory doesn't matter.
 */
const at = (name) => new URL(name, import.meta.url);

// macOS expects a rounded tile with a margin, Windows and Linux one that fills the whole square.
const tile = { mac: 'inset: 9.8%; border-radius: 22.5%;', win: 'inset: 0; border-radius: 20%;' };

const pictures = [
  ...[1, 2, 3].flatMap((scale) => {
    const suffix = scale === 1 ? '' : `@${scale}x`;
    return [
      { art: 'tray-template', file: `tray-iconTemplate${suffix}.png`, size: 18 * scale },
      { art: 'tray-color', file: `tray-icon${suffix}.png`, size: 16 * scale },
    ];
  }),
  ...['standard', 'halloween'].flatMap((art) => [
    { art, file: `seasonal/${art}-mac.png`, size: 512, style: tile.mac },
    { art, file: `seasonal/${art}-win.png`, size: 256, style: tile.win },
  ]),
  { art: 'standard', file: 'icon.png', size: 1024, style: tile.mac },
];

/**
 * `playwright-core` brings no browser, so an installed Chromium is needed; `CHROMIUM` overrides
 * its path.
 */
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' });
try {
  const page = await browser.newPage();
  for (const { art, file, size, style = 'inset: 0;' } of pictures) {
    const svg = await readFile(at(`art/${art}.svg`), 'utf8');
    // The screenshot covers the viewport, so this sets the size of the PNG. The margin and the
    // rounded corners stay transparent because the page's background is omitted.
    await page.setViewportSize({ width: size, height: size });
    await page.setContent(
      `<style>div { position: fixed; overflow: hidden; ${style} } svg { display: block; width: 100%; height: 100%; }</style>
       <div>${svg}</div>`,
    );
    await writeFile(at(file), await page.screenshot({ omitBackground: true }));
  }
} finally {
  await browser.close();
}
