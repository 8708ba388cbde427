import type { Locator, Page } from 'playwright-core';
import { type RunningApp, type StartOptions, startApp } from './app';

/** The password of all demo accounts. */
export const PASSWORD = 'bolm-demo-2026';

/** Fills in and submits the sign-in form, in any language. */
export async function signInWith(page: Page, email = 'mira@example.com'): Promise<void> {
  await page.locator('input[type=email]').fill(email);
  await page.locator('input[type=password]').fill(PASSWORD);
  await page.keyboard.press('Enter');
}

/** Signs in without filling in the form, and returns the access token. The page restarts with the new session. */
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

/** Waits until a button has stood still for a second. Consent buttons ignore earlier clicks. */
export const untilSteady = (button: Locator): Promise<void> =>
  button.evaluate(async (element) => {
    const place = () => {
      const { x, y } = element.getBoundingClientRect();
      return `${x} ${y} ${element.textContent}`;
    };
    let last = '';
    let since = performance.now();
    // Checks every frame instead of waiting for a fixed time, because the page may move for longer on a busy machine.
    while (performance.now() - since < 1000) {
      if (place() !== last) {
        last = place();
        since = performance.now();
      }
      await new Promise(requestAnimationFrame);
    }
  });

/** Clicks a consent button, or presses a key on it, after the time that a person needs to read its text. */
export async function consentTo(button: Locator, key?: string): Promise<void> {
  await (key ? button.focus() : button.scrollIntoViewIfNeeded());
  await untilSteady(button);
  await (key ? button.press(key) : button.click());
}

/**
 * Prepares the page's clock for `atOnce`, which needs it so that quick clicks stay quick on a slow machine.
 * `performance.now()` starts again from zero, and so do the delays that the page measures with it.
 */
export async function holdClock(page: Page): Promise<void> {
  await page.clock.install();
  await page.clock.resume();
}

/** Runs `act` while the page's timers and animation frames are paused. */
export async function atOnce(page: Page, act: () => Promise<void>): Promise<void> {
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  await act();
  await page.clock.resume();
}
