import { extname } from 'node:path';

/** Yields the name itself, then numbered names up to 999, then one with the current time. */
export function* revealNames(name: string, now: () => number): Generator<string> {
  const extension = extname(name);
  const base = name.slice(0, name.length - extension.length);
  yield name;
  for (let n = 1; n <= 999; n++) yield `${base} (${n})${extension}`;
  yield `${base} ${now()}${extension}`;
}
