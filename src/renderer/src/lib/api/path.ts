import { ApiError, NO_RESPONSE } from './api-error';

type Id = string | number;

/**
 * Builds a request path in which every inserted id is exactly one path component. Throws for `.`, `..` and empty ids,
 * because the browser would remove them from the path, and the request would affect something else.
 */
export function path(parts: TemplateStringsArray, ...ids: Id[]): string {
  return parts.reduce((built, part, index) => built + component(ids[index - 1]!, built) + part);
}

function component(id: Id, before: string): string {
  const text = String(id ?? '');
  if (text === '' || text === '.' || text === '..') throw new ApiError(NO_RESPONSE, 'invalid id', before);
  return encodeURIComponent(text);
}

type Values = Record<string, string | number | boolean | null | undefined>;

/** Returns the values as a query string, in the given order and without empty texts, 0 and false. */
export function query(values: Values): string {
  const present = Object.entries(values).filter(([, value]) => value);
  return new URLSearchParams(present.map(([name, value]) => [name, String(value)])).toString();
}
