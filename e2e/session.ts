import type { RunningApp } from './app';

/** Signs in past the form, once it is there, and answers the token. The page starts over with it. */
export async function signIn(app: RunningApp): Promise<string> {
  const page = await app.page();
  await page.locator('form').first().waitFor();
  const answer = await fetch(`${app.service.url}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: 'mira@example.com', password: 'bolm-demo-2026' }),
  });
  const { token, refreshToken } = (await answer.json()) as { token: string; refreshToken: string };
  await page.evaluate((session) => window.bolmBridge?.setSession(session), { token, refreshToken });
  return token;
}
