export interface NamedThing {
  /** The key by which steps and tools refer to it: a module name, `mcp:<id>`. */
  key: string;
  name?: string | null;
}

const names = new Map<string, string>();

/** Remembers how modules and servers are called, for the sentences about runs. */
export function registerNames(entries: readonly (NamedThing | null | undefined)[]): void {
  for (const entry of entries) if (entry?.name) names.set(entry.key, entry.name);
}

export const registeredName = (key: string): string | undefined => names.get(key);
