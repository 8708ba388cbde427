export interface ResolvedPath {
  /** Absolute, links not followed. */
  lexical: string;
  /** Every link followed. Tools work on this one. */
  real: string;
}

/** Fails with a text for the agent when no agent may touch this path. Until the rules are here, none may. */
export function guardPath(_path: unknown): ResolvedPath {
  throw new Error('Zugriff verweigert');
}
