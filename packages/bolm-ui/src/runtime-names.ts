const RUNTIME_NAMES: Record<string, string> = {
  zavi: 'Zavi',
  claude_code: 'Claude Code',
  codex: 'Codex',
};

/** Returns a runtime's display name: "Zavi" without an id, and the id itself if it is unknown. */
export function runtimeName(id: string | null | undefined): string {
  const runtime = id || 'zavi';
  return Object.hasOwn(RUNTIME_NAMES, runtime) ? (RUNTIME_NAMES[runtime] as string) : runtime;
}
