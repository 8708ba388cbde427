import type { Page } from 'playwright-core';

const PASSWORD = 'bolm-demo-2026';

/** Fills in the form of the sign-in window as a person would, in any language. */
export async function signInWith(page: Page, email = 'mira@example.com'): Promise<void> {
  await page.locator('input[type=email]').fill(email);
  await page.locator('input[type=password]').fill(PASSWORD);
  await page.keyboard.press('Enter');
}
