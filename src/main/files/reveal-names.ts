import { extname } from 'node:path';

/** The name itself, then numbered up to 999, then stamped with the time. */
export function* revealNames(name: string, now: () => number): Generator<string> {
  const extension = extname(name);
  const base = name.slice(0, name.length - extension.length);
  yield name;
  for (let n = 1; n <= 999; n++) yield `${base} (${n})${extension}`;
  yield `${base} ${now()}${extension}`;
}
