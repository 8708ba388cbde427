const SEPARATOR = /[\s;|&<>()]/;

/** Marks the start of another command. No command contains this character. */
export const NEXT = '\0';
const BEGINS_NEXT = /[;|&(\n`]/;

/** An option of a command, also in the form that Windows uses: "cmd /c", "cd /d". */
export const OPTION = /^(?:-.*|\/[cdk])$/is;

/** Options whose argument is run as a command, as in "sh -c" and "node -e". */
const RUNS_NEXT = /^(?:-\w*[ce]|-p|-command|--eval|\/[ck])$/i;
const SHELL =
  /^(?:.*[\\/$])?(?:(?:ba|z|da|k|fi|c|tc|pw)?sh|\w*shell|cmd|su|eval|iex|invoke-expression)(?:\.exe)?$/i;
/** Programs whose arguments are scripts, patterns or queries. An unquoted `entry.key` in them is no file. */
const NO_SHELL =
  /^(?:.*[\\/])?(?:node|deno|bun|python|perl|ruby|php|osascript|mongosh|psql|\w*grep|rg|sed|jq|yq)[\d.]*(?:\.exe)?$/i;

export const commandWords = (command: string, windows = false): string[] =>
  commandParts(command, windows).filter((part) => part !== NEXT);

/** Splits a shell command roughly into words, and adds the paths inside them: "--file=/x" also adds "/x". */
export function commandParts(command: string, windows = false): string[] {
  let inShell = true;
  let runsNext = false;
  return split(command, windows).flatMap((word) => {
    if (word === NEXT || SHELL.test(word)) inShell = true;
    else if (NO_SHELL.test(word)) inShell = false;
    // More options may come before the command, as in: sh -c -x "ls".
    const isOption = OPTION.test(word);
    const inner = runsNext && !isOption ? word : '';
    runsNext = isOption ? runsNext || RUNS_NEXT.test(word) : SHELL.test(word);
    return [
      ...[word, ...insideOf(word, windows)].flatMap((part) =>
        part.startsWith('@') && part.length > 1 ? [part, part.slice(1)] : [part],
      ),
      ...(inner && (inShell ? [NEXT, ...commandParts(inner, windows)] : inProgram(inner))),
    ];
  });
}

/** Returns a script's quoted texts and every path in it, since the script may start a shell itself. */
const inProgram = (program: string): string[] => [
  ...program.split(/["'`]/),
  ...program.split(/["'`\s]/).filter((part) => /[\\/]/.test(part)),
];

/** Replaces typographic quotes and dashes, since PowerShell treats them like plain ones. */
export const withPlainSigns = (command: string): string =>
  command
    .replace(/[“”„]/g, '"')
    .replace(/[‘’‚‛]/g, "'")
    .replace(/[–—―]/g, '-');

function split(given: string, windows: boolean): string[] {
  const command = windows ? withPlainSigns(given) : given;
  const words: string[] = [];
  let word = '';
  let quote = '';
  for (let at = 0; at < command.length; at++) {
    const char = command[at]!;
    const escapes = windows ? char === '`' || (char === '^' && !quote) : char === '\\';
    if (escapes && quote !== "'" && at + 1 < command.length) word += command[++at];
    else if (quote) {
      if (char === quote) quote = '';
      else word += char;
    } else if (char === '"' || char === "'") quote = char;
    else if (SEPARATOR.test(char) || (!windows && char === '`')) {
      words.push(word, BEGINS_NEXT.test(char) ? NEXT : '');
      word = '';
    }
    // Outside Windows, shells read $'a' as 'a', so the "$" is left out.
    else if (windows || char !== '$' || !/["']/.test(command[at + 1] ?? '')) word += char;
  }
  return [...words, word].filter(Boolean);
}

function insideOf(word: string, windows: boolean): string[] {
  const parts: string[] = [];
  const equals = word.indexOf('=');
  if (equals > 0 && equals < word.length - 1) parts.push(word.slice(equals + 1));
  const colon = word.indexOf(':');
  const address = word.includes('://') || (windows && /^\$\{?env:/i.test(word));
  // The colon of a drive such as "C:" is no separator.
  if (colon > (windows ? 1 : 0) && colon < word.length - 1 && !address)
    parts.push(word.slice(colon + 1).replace(/^:/, ''));
  if (word.startsWith('$(')) parts.push(word.slice(2));
  const file = /^file:\/\/(?:localhost)?(.+)/is.exec(word)?.[1];
  if (file) parts.push(windows ? file.replace(/^\/(?=[a-z]:)/i, '') : file);
  // Linux on Windows writes "C:\a" as "/mnt/c/a", and the shell that comes with Git as "/c/a".
  const mounted = windows && /^\/(?:mnt\/)?([a-z])(\/.+)/is.exec(word);
  if (mounted) parts.push(`${mounted[1]}:${mounted[2]}`);
  // "~ann/a" and "~+/a" may mean "~/a".
  if (!windows && /^~[^/]+\//.test(word)) parts.push(word.replace(/^~[^/]+/, '~'));
  return parts;
}
