const MARKDOWN_DISPLAY_LIMIT = 150_000;

interface ClampedText {
  text: string;
  truncated: boolean;
}

/** Returns the marks of the code fence that is still open at the end of a text, or an empty string. */
function openFence(text: string): string {
  let open = '';
  for (const line of text.split('\n')) {
    const run = /^\s{0,3}(`{3,}|~{3,})/.exec(line)?.[1];
    if (!run) continue;
    if (!open) open = run;
    else if (run.startsWith(open)) open = '';
  }
  return open;
}

export function clampMarkdown(
  source: string | null | undefined,
  limit = MARKDOWN_DISPLAY_LIMIT,
): ClampedText {
  const text = source ?? '';
  if (text.length <= limit) return { text, truncated: false };
  const newline = text.lastIndexOf('\n', limit);
  const kept = text.slice(0, newline < limit * 0.8 ? limit : newline);
  const fence = openFence(kept);
  return { text: fence ? `${kept}\n${fence}` : kept, truncated: true };
}
