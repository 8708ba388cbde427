import { net } from 'electron';
import { z } from 'zod';
import { API_URL } from './addresses';

const TIMEOUT_MS = 15_000;

const profile = z.object({
  user: z.object({ id: z.union([z.string().min(1), z.number()]).transform(String) }),
});

/** Requests the id of the person to whom a token belongs. Throws if the service doesn't send it. */
export async function fetchPersonId(token: string): Promise<string> {
  const response = await net.fetch(`${API_URL}/auth/user/profile`, {
    headers: { Authorization: `Bearer ${token}` },
    redirect: 'error',
    credentials: 'omit',
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return profile.parse(await response.json()).user.id;
}
