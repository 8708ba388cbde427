import { ApiError, NO_ANSWER } from './api-error';

type Id = string | number;

/**
 * Builds a request path: every inserted id becomes exactly one path component. Ids that a browser would
 * resolve away (`.`, `..` or nothing) would address something else, so they never leave.
 */
export function path(parts: TemplateStringsArray, ...ids: Id[]): string {
  return parts.reduce((built, part, index) => built + component(ids[index - 1]!, built) + part);
}

function component(id: Id, before: string): string {
  const text = String(id ?? '');
  if (text === '' || text === '.' || text === '..') throw new ApiError(NO_ANSWER, 'invalid id', before);
  return encodeURIComponent(text);
}

type Values = Record<string, string | number | boolean | null | undefined>;

/** Form-encoded, in the order given; empty texts, 0 and false stay out. */
export function query(values: Values): string {
  const present = Object.entries(values).filter(([, value]) => value);
  return new URLSearchParams(present.map(([name, value]) => [name, String(value)])).toString();
}
