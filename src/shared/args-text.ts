/** Converts a program's arguments to one line of a form, and back. Variables and wildcards are not expanded. */

/** Splits at white space outside quotes. A backslash escapes the next character, as in a shell. */
export function splitArgsText(line: string): string[] {
  const args: string[] = [];
  let arg: string | null = null;
  let quote = '';
  for (let at = 0; at < line.length; at += 1) {
    const char = line[at] as string;
    const next = line[at + 1];
    if (quote) {
      if (char === quote) quote = '';
      else if (char === '\\' && quote === '"' && (next === '"' || next === '\\')) {
        arg += next;
        at += 1;
      } else arg += char;
    } else if (char === '"' || char === "'") {
      quote = char;
      arg ??= '';
    } else if (char === '\\' && next !== undefined) {
      arg = (arg ?? '') + next;
      at += 1;
    } else if (/\s/.test(char)) {
      if (arg !== null) args.push(arg);
      arg = null;
    } else arg = (arg ?? '') + char;
  }
  if (arg !== null) args.push(arg);
  return args;
}

export const joinArgsText = (args: readonly string[]): string =>
  args
    .map((arg) => (arg === '' || /[\s"'\\]/.test(arg) ? `"${arg.replace(/["\\]/g, '\\$&')}"` : arg))
    .join(' ');
