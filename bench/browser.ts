import { findChromium } from 'desktop-standin/chromium-program';
import { type Browser, chromium } from 'playwright-core';

/** A browser that may read the built pages from their files. */
export async function openBrowser(): Promise<Browser> {
  const program = await findChromium();
  return chromium.launch({
    executablePath: program.path,
    env: { ...(process.env as Record<string, string>), ...program.env },
    args: ['--allow-file-access-from-files', ...program.args],
  });
}
