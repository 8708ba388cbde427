import type { RunningApp } from './app';

/** Signs in past the form and answers the token. The page starts over with it. */
export async function signIn({ service, page }: RunningApp, email = 'mira@example.com'): Promise<string> {
  const answer = await fetch(`${service.url}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email, password: 'bolm-demo-2026' }),
  });
  const { token, refreshToken } = (await answer.json()) as { token: string; refreshToken: string };
  await (await page()).evaluate((session) => window.bolmBridge?.setSession(session), { token, refreshToken });
  return token;
}
