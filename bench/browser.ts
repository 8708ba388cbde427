import { findChromium } from 'desktop-standin/chromium-program';
import { type Browser, chromium } from 'playwright-core';

/** Starts a browser in which pages from `file:` addresses can load their scripts. */
export async function openBrowser(): Promise<Browser> {
  const program = await findChromium();
  return chromium.launch({
    executablePath: program.path,
    env: { ...(process.env as Record<string, string>), ...program.env },
    args: ['--allow-file-access-from-files', ...program.args],
  });
}
