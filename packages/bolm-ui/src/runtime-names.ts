/** Display names of the agent runtimes, by id. */
const RUNTIME_NAMES: Record<string, string> = {
  zavi: 'Zavi',
  claude_code: 'Claude Code',
  codex: 'Codex',
};

/** The display name of a runtime; none means Zavi, an unknown id names itself. */
export function runtimeName(id: string | null | undefined): string {
  const runtime = id || 'zavi';
  return Object.hasOwn(RUNTIME_NAMES, runtime) ? (RUNTIME_NAMES[runtime] as string) : runtime;
}
