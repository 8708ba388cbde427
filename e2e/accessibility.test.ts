import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Result } from 'axe-core';
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { signInWith } from './person';

const OPTIONS = {
  resultTypes: ['violations'],
  // It takes initials and shortcuts beside a name for a part of it.
  rules: { 'label-content-name-mismatch': { enabled: false } },
};

const axe = readFileSync(fileURLToPath(import.meta.resolve('axe-core')), 'utf8');

let app: RunningApp;
afterEach(() => app?.close());

/** What hinders people who see, hear or move differently, and where. */
async function hindrances(page: Page): Promise<string[]> {
  // Halfway through a fade, colours have too little contrast.
  await page.waitForTimeout(400);
  const session = await page.context().newCDPSession(page);
  // The page's own policy forbids scripts from elsewhere; the driver may still run them.
  await session.send('Runtime.evaluate', { expression: axe });
  const { result } = await session.send('Runtime.evaluate', {
    expression: `axe.run(${JSON.stringify(OPTIONS)}).then(({ violations }) => violations)`,
    awaitPromise: true,
    returnByValue: true,
  });
  await session.detach();
  return (result.value as Result[]).flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
}

test.each([
  ['de-DE', 'light'],
  ['en-GB', 'dark'],
] as const)('%s, %s: sign-in, channel, search and settings hinder nobody', async (locale, colorScheme) => {
  app = await startApp({ locale, colorScheme });
  const page = await app.page();
  await page.locator('form').first().waitFor();
  expect(await hindrances(page)).toEqual([]);
  await signInWith(page);
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();
  expect(await hindrances(page)).toEqual([]);
  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').waitFor();
  expect(await hindrances(page)).toEqual([]);
  await page.keyboard.press('Escape');
  await page.keyboard.press('Control+,');
  await page.getByRole('heading', { name: /^Profil/ }).waitFor();
  expect(await hindrances(page)).toEqual([]);
});
