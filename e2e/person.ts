import type { Locator, Page } from 'playwright-core';
import { type RunningApp, type StartOptions, startApp } from './app';

/** Every demo account has it. */
export const PASSWORD = 'bolm-demo-2026';

/** Fills in the form of the sign-in window, in any language. */
export async function signInWith(page: Page, email = 'mira@example.com'): Promise<void> {
  await page.locator('input[type=email]').fill(email);
  await page.locator('input[type=password]').fill(PASSWORD);
  await page.keyboard.press('Enter');
}

/** Signs in past the form, once it is there, and answers the token. The page starts over with it. */
export async function signIn(app: RunningApp, email = 'mira@example.com'): Promise<string> {
  const page = await app.page();
  await page.locator('form').first().waitFor();
  const answer = await fetch(`${app.service.url}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email, password: PASSWORD }),
  });
  const { token, refresh_token } = (await answer.json()) as { token: string; refresh_token: string };
  await page.evaluate((session) => window.bolmBridge?.setSession(session), {
    token,
    refreshToken: refresh_token,
  });
  return token;
}

/** Starts the application with a person signed in, in the channel that opens first. */
export async function startSignedIn(options?: StartOptions, email?: string) {
  const app = await startApp(options);
  await signIn(app, email);
  const page = await app.page();
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();
  return { app, page };
}

export async function openChannel(page: Page, name: string): Promise<void> {
  await page.locator('.sidebar').getByText(name, { exact: true }).first().click();
  await page.getByRole('heading', { name }).waitFor();
}

/** Until a button has long stood still: only then does one of consent take a press. */
export const untilSteady = (button: Locator): Promise<void> =>
  button.evaluate(async (element) => {
    const place = () => {
      const { x, y } = element.getBoundingClientRect();
      return `${x} ${y} ${element.textContent}`;
    };
    let last = '';
    let since = performance.now();
    // Frames rather than a fixed time: on a busy machine the page still moves when that is over.
    while (performance.now() - since < 1000) {
      if (place() !== last) {
        last = place();
        since = performance.now();
      }
      await new Promise(requestAnimationFrame);
    }
  });

/** Presses a button of consent like a person who has read what it is about, by pointer or by key. */
export async function consentTo(button: Locator, key?: string): Promise<void> {
  await (key ? button.focus() : button.scrollIntoViewIfNeeded());
  await untilSteady(button);
  await (key ? button.press(key) : button.click());
}

/**
 * From now on the page's clock can stand still, as `atOnce` lets it; whatever waits for a time already starts over.
 * Hasty hands stay hasty then, however slow the machine that moves them.
 */
export async function holdClock(page: Page): Promise<void> {
  await page.clock.install();
  await page.clock.resume();
}

/** Nothing of the page that waits for a time, or for the next frame, goes on meanwhile. */
export async function atOnce(page: Page, act: () => Promise<void>): Promise<void> {
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 2000));
  await act();
  await page.clock.resume();
}
