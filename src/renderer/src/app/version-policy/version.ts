interface Version {
  numbers: number[];
  build: number[] | null;
}

const VERSION = /^ *v?(\d+(?:\.\d+){0,3}) *(?:\((\d[\d.]*)\))? *$/;

const numbersOf = (text: string) => text.split('.').filter(Boolean).map(Number);

/** Parses a version such as `2.0.10` or `v2.0.10 (431)`. Returns null for anything else. */
export function parseClientVersion(text: unknown): Version | null {
  const match = typeof text === 'string' ? VERSION.exec(text) : null;
  return match && { numbers: numbersOf(match[1]!), build: match[2] ? numbersOf(match[2]) : null };
}

function compare(a: number[], b: number[]): number {
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = (a[i] ?? 0) - (b[i] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/** Returns whether `a` is older than `b`. False if either is invalid, so that an invalid policy locks nobody out. */
export function isVersionOlder(a: string | null, b: string | null): boolean {
  const [first, second] = [parseClientVersion(a), parseClientVersion(b)];
  if (!first || !second) return false;
  const difference = compare(first.numbers, second.numbers);
  if (difference !== 0) return difference < 0;
  return first.build !== null && second.build !== null && compare(first.build, second.build) < 0;
}

export function clientVersionLabel(version: string, build?: string | null): string {
  const trimmed = build?.trim();
  return trimmed ? `${version} (${trimmed})` : version;
}

export const clientHeaderValue = (platform: string, version: string, build?: string | null): string =>
  `${platform}/${clientVersionLabel(version, build)}`;
