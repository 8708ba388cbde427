const SEPARATOR = /[\s;|&<>()]/;

/** Stands where another command begins; no command has this character. */
export const NEXT = '\0';
const BEGINS_NEXT = /[;|&(\n`]/;

/** Windows has others too: "cmd /c", "cd /d". */
export const OPTION = /^(?:-.*|\/[cdk])$/is;

/** What follows is run as well: sh -c, node -e. */
const RUNS_NEXT = /^(?:-\w*[ce]|-p|-command|--eval|\/[ck])$/i;
const SHELL =
  /^(?:.*[\\/$])?(?:(?:ba|z|da|k|fi|c|tc|pw)?sh|\w*shell|cmd|su|eval|iex|invoke-expression)(?:\.exe)?$/i;
/** They read programs, patterns or queries of their own, where a name stands in quotes: "entry.key" is a value. */
const NO_SHELL =
  /^(?:.*[\\/])?(?:node|deno|bun|python|perl|ruby|php|osascript|mongosh|psql|\w*grep|rg|sed|jq|yq)[\d.]*(?:\.exe)?$/i;

export const commandWords = (command: string, windows = false): string[] =>
  commandParts(command, windows).filter((part) => part !== NEXT);

/** A rough split of a shell command, with what its words carry inside: "--file=/x" also gives "/x". */
export function commandParts(command: string, windows = false): string[] {
  let inShell = true;
  let runsNext = false;
  return split(command, windows).flatMap((word) => {
    if (word === NEXT || SHELL.test(word)) inShell = true;
    else if (NO_SHELL.test(word)) inShell = false;
    // More options may stand before the command: sh -c -x "ls".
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

/** What is quoted there, and every path in it: it may start a shell itself. */
const inProgram = (program: string): string[] => [
  ...program.split(/["'`]/),
  ...program.split(/["'`\s]/).filter((part) => /[\\/]/.test(part)),
];

function split(given: string, windows: boolean): string[] {
  // PowerShell takes typographic quotes for plain ones.
  const command = windows ? given.replace(/[“”„]/g, '"').replace(/[‘’‚‛]/g, "'") : given;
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
    // To other shells than Windows', $'a' is 'a'.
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
  // The colon of "C:" separates nothing.
  if (colon > (windows ? 1 : 0) && colon < word.length - 1 && !address)
    parts.push(word.slice(colon + 1).replace(/^:/, ''));
  if (word.startsWith('$(')) parts.push(word.slice(2));
  const file = /^file:\/\/(?:localhost)?(.+)/is.exec(word)?.[1];
  if (file) parts.push(windows ? file.replace(/^\/(?=[a-z]:)/i, '') : file);
  // Linux within Windows, and the shell that Git brings along, write "C:\a" like this.
  const mounted = windows && /^\/(?:mnt\/)?([a-z])(\/.+)/is.exec(word);
  if (mounted) parts.push(`${mounted[1]}:${mounted[2]}`);
  // "~ann/a" and "~+/a" may be "~/a".
  if (!windows && /^~[^/]+\//.test(word)) parts.push(word.replace(/^~[^/]+/, '~'));
  return parts;
}
