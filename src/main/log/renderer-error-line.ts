const MOST_FRAMES = 40;

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/**
 * Returns a log line for a view that failed to render, or null if there is nothing to log. It contains only the kind of
 * error, the first line of its message and the chain of components, never any content.
 */
export function rendererErrorLine(entry: unknown, version: string): string | null {
  if (entry === null || typeof entry !== 'object') return null;
  const { kind, message, componentStack } = entry as Record<string, unknown>;
  const firstLine = textOf(message).split('\n', 1)[0]?.slice(0, 300) ?? '';
  const frames = textOf(componentStack)
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => /^at\s+\S/.test(line))
    .slice(0, MOST_FRAMES)
    // A control character within a stack frame could begin a new line in the log.
    .map((line) => line.replace(/[\p{Cc}\u2028\u2029]+/gu, ' ').slice(0, 200));
  if (!firstLine && frames.length === 0) return null;
  const head = `[${kind === 'caught' ? 'caught' : 'uncaught'}] v${version} ${JSON.stringify(firstLine)}`;
  return frames.length > 0 ? `${head} | ${frames.join(' < ')}` : head;
}
