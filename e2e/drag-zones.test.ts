/*
 * Opens one view after another in a small window, on both platforms, and collects the controls
 * that `outOfReach` reports in each. The result is compared at the end, so a failure shows all the
 * affected views at once. The order of `layers` matters, because the large preview is opened from
 * the preview before it.
 */
import { expect, test } from 'vitest';
import { openChannel, startSignedIn } from './person';
import { outOfReach } from './reach';

test.each(['darwin', 'win32'] as const)(
  '%s: controls near the top of a small window can be clicked',
  async (platform) => {
    const { app, page } = await startSignedIn({ platform, locale: 'en-GB' });
    await openChannel(page, 'shop');
    await app.control.moveWindow({ width: 760, height: 520 });
    const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click();
    // The shortcuts are the same on both platforms except for the modifier key.
    const key = (name: string) =>
      page.keyboard.press(`${platform === 'darwin' ? 'Meta' : 'Control'}+${name}`);
    /** Views to open, each with a selector that matches once it is open. */
    const layers: [open: () => Promise<void>, sign: string][] = [
      [() => press(/^Members:/), '.panel h2'],
      [() => key('k'), '.pal'],
      [() => press('New channel'), '.bw-dialog'],
      [() => key('Shift+N'), '.ap-col .ap-choices'],
      [() => key(','), '.settings-page .d1s-more-btn'],
      [() => press(/^Open Strandlaterne/), '.preview-toolbar'],
      [() => press('Show large'), '.preview-panel[data-large]'],
    ];
    const dead: Record<string, string[]> = {};
    for (const [open, sign] of layers) {
      await open();
      await page.locator(sign).first().waitFor();
      const found = await outOfReach(page);
      if (found.length > 0) dead[sign] = found;
      // The preview stays open, because "Show large" in the next step belongs to it. Other views
      // are closed so that they don't cover the next button.
      if (sign !== '.preview-toolbar') await page.keyboard.press('Escape');
    }
    await page.keyboard.press('Escape');
    await page
      .locator('main')
      .getByRole('button', { name: /schirm-sand/ })
      .click();
    await page.locator('.bw-lightbox').waitFor();
    const found = await outOfReach(page);
    // The key `viewer` is added only if something was found, so an empty object means that every
    // view passed.
    expect({ ...dead, ...(found.length > 0 && { viewer: found }) }).toEqual({});
    await page.locator('.bw-lightbox').getByRole('button', { name: 'Close' }).click();
    await page.locator('.bw-lightbox').waitFor({ state: 'detached' });
    await press('Back');
    await page.getByRole('heading', { name: 'shop' }).waitFor();
  },
);
