import { getClientName } from './client-name';

const FEATURES = 'setup-guide, tiles';

/** `org` is the name of a context on the wire. */
export function requestHeaders(token: string, org: string | undefined): Record<string, string> {
  const clientName = getClientName();
  return {
    Authorization: `Bearer ${token}`,
    'X-Zavi-Features': FEATURES,
    ...(clientName && { 'X-Zavi-Client': clientName }),
    ...(org !== undefined && { 'X-Bolm-Org': org }),
  };
}

/** By all that makes a request: nobody gets what was asked for another address, person or context. */
const answers = new Map<string, Promise<Response>>();
const keyOf = (url: string, headers: unknown) => JSON.stringify([url, headers]);

export function askEarly(url: string, headers: Record<string, string>): void {
  const answer = fetch(url, { method: 'GET', headers });
  // Whoever takes it hears of a failure.
  answer.catch(() => {});
  answers.set(keyOf(url, headers), answer);
}

/** Once: whoever asks again wants news. */
export function takeEarlyAnswer(
  url: string,
  { method, headers }: RequestInit,
): Promise<Response> | undefined {
  if (answers.size === 0 || method !== 'GET') return undefined;
  const key = keyOf(url, headers);
  const answer = answers.get(key);
  answers.delete(key);
  return answer;
}

/** What nobody has taken by the end of the start was a wrong guess, and grows old. */
export const dropEarlyAnswers = (): void => answers.clear();
