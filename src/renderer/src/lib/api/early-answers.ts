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

interface EarlyAnswer {
  headers: string;
  answer: Promise<Response>;
  withdraw: () => void;
}

const answers = new Map<string, EarlyAnswer>();

export function askEarly(url: string, headers: Record<string, string>): void {
  const request = new AbortController();
  const answer = fetch(url, { method: 'GET', headers, signal: request.signal });
  // Whoever takes it hears of a failure.
  answer.catch(() => {});
  answers.set(url, { headers: JSON.stringify(headers), answer, withdraw: () => request.abort() });
}

/** Once, as whoever asks again wants news, and never what was asked for another person or context. */
export function takeEarlyAnswer(
  url: string,
  { method, headers, signal }: RequestInit,
): Promise<Response> | undefined {
  const early = method === 'GET' ? answers.get(url) : undefined;
  if (!early) return undefined;
  answers.delete(url);
  if (early.headers === JSON.stringify(headers)) {
    signal?.addEventListener('abort', early.withdraw);
    return early.answer;
  }
  // The browser lets the right request wait for the wrong one, since both have the same address.
  early.withdraw();
  return undefined;
}

/** What nobody has taken by the end of the start was a wrong guess, and grows old. */
export function dropEarlyAnswers(): void {
  for (const { withdraw } of answers.values()) withdraw();
  answers.clear();
}
