import { getClientName } from './client-name';

const FEATURES = 'setup-guide, tiles';

/** `org` is the value of the context header. */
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

export function requestEarly(url: string, headers: Record<string, string>): void {
  const request = new AbortController();
  const answer = fetch(url, { method: 'GET', headers, signal: request.signal });
  // Avoids an unhandled rejection. The caller of `takeEarlyResponse` gets the failure.
  answer.catch(() => {});
  answers.set(url, { headers: JSON.stringify(headers), answer, withdraw: () => request.abort() });
}

/**
 * Returns the response to an early request, unless that was sent for another person or context. Each response is used
 * only once, because a later request is meant to get newer data.
 */
export function takeEarlyResponse(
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
  // The browser would otherwise delay the correct request until this one has ended, as both have the same address.
  early.withdraw();
  return undefined;
}

/** Aborts the early requests that the start didn't need. Their responses would become outdated. */
export function dropEarlyResponses(): void {
  for (const { withdraw } of answers.values()) withdraw();
  answers.clear();
}
