import { statSync } from 'node:fs';
import { isNetworkPath } from './real-path';

/** What people read and programs only show. Everything else may run one day, or tell a program what to run. */
const ENDINGS =
  '\\.(?:txt|text|md|markdown|rst|adoc|tex|bib|rtf|csv|tsv|log|json|jsonl|geojson|html?|css|scss|less|svg|srt|vtt|ics|vcf|eml|po)';
const DOCUMENT = new RegExp(`${ENDINGS}$`, 'i');
const INSTRUCTIONS =
  /^(package|composer|deno|tasks|launch|settings|mcp|.*config.*)\.json$|^(cmakelists|.*requirements.*)\.txt$/i;
/** Programs look there by themselves: hidden folders, and the system's for apps. Cloud drives lie there too. */
const LOOKED_INTO = [
  /[\\/]\.[^\\/]+[\\/]/,
  /^\/Users\/[^/]+\/Library\/(?!Mobile Documents\/|CloudStorage\/)/i,
  /\\AppData\\(?!Local\\Temp\\)/i,
];

/** Whether this text, once written there, may run: then a person has to be able to read all of it before. */
export function mayRunLater(path: string, content: unknown): boolean {
  const name = path.split(/[\\/]/).pop() ?? '';
  return (
    !DOCUMENT.test(name) ||
    INSTRUCTIONS.test(name) ||
    name.startsWith('.') ||
    LOOKED_INTO.some((place) => place.test(path)) ||
    (typeof content === 'string' && content.startsWith('#!')) ||
    isExecutable(path)
  );
}

function isExecutable(path: string): boolean {
  // Sticks and network drives call every file a program.
  if (isNetworkPath(path) || path.startsWith('/Volumes/')) return false;
  try {
    const { mode, nlink } = statSync(path);
    // With a second name it may be a program there.
    return (mode & 0o111) !== 0 || nlink > 1;
  } catch {
    return false;
  }
}

const RUNNER = String.raw`(?:[^\s;&|({"']*[\\/])?(?:(?:ba|z|da|k|fi)?sh|source|\.|python[\d.]*|node|perl|ruby|php|osascript|expect|tclsh|crontab|[wc]script|mshta|iex|invoke-expression)(?:\.exe)?`;
/** Where a command begins, also one that a shell is given as text, and after what may stand before it. */
const START = String.raw`(?:^|[;&|({\n]|\s-[a-z]*c\s+["']|\b(?:sudo|env|exec|nohup|setsid|time|command|nice|xargs|timeout\s+\S+|then|do|else)\s)[^\S\n]*(?:(?:-|\w+=)[^\s;&|({]*\s+){0,30}`;
/** What follows "-c" is a command, not a file. */
const OPTIONS = String.raw`(?:\s+(?!-[a-z]*c\s)-\S+){0,30}`;
const FILE = String.raw`(?:"[^"]*${ENDINGS}"|'[^']*${ENDINGS}'|[^\s"';&|<>]*${ENDINGS})`;
/** The last word of a command, when it names a program. */
const PROGRAM = String.raw`["']?[^;&|<>\n"']{0,500}(?:\.(?:\w*(?:sh|rc|profile|login|env|aliases)|command|py|pl|rb|[cm]?js|scpt|applescript|plist|ps1|bat|cmd|vbs|hta)|/hooks/[\w-]+)["']?\s*(?:$|[;&|)\n"'])`;
const RUNS = [
  // sh notes.txt
  String.raw`${START}${RUNNER}${OPTIONS}(?:\s+|(?:\s+-)?\s*<\s*)${FILE}(?=$|[\s;&|)"'])`,
  // sh -c "$(cat notes.txt)"
  String.raw`${START}(?:(?:iex|invoke-expression)\s+\(|(?:eval|${RUNNER}(?:\s+-\S+){0,30})(?:\s+|\s*<<<\s*)"?(?:[$<]\(|\x60))[^)\x60\n]{0,500}${ENDINGS}\b`,
  // python3 -c "exec(open('notes.txt').read())"
  String.raw`(?<![.\w])(?:exec|eval)\([^\n;]{0,100}\(["'][^"'\n]{0,500}${ENDINGS}["']`,
  // find . -name notes.txt -exec sh {} +
  String.raw`${ENDINGS}\b[^;&\n]{0,500}\s-exec\s+${RUNNER}(?:\s+-[^\s"']*){0,30}\s+["']?\{\}`,
  // cat notes.txt | sh
  String.raw`${ENDINGS}\b[^;&\n]{0,500}(?<!\|)\|&?[^\S\n]*(?:sudo\s+)?(?:${RUNNER}|cmd|powershell|pwsh)(?:\s+-[^\s"']*){0,30}(?:\s*(?:$|[;&|)])|["'](?:$|\s))`,
  // mv notes.txt tidy.sh
  String.raw`${START}(?:mv|cp|ln|ren|move|copy|(?:move|copy|rename)-item)\s(?:\s*-\S+\s){0,30}\s*${FILE}\s+(?:-\S+\s+){0,30}${PROGRAM}`,
  // cat notes.txt > tidy.sh
  String.raw`${START}(?:cat|type|gc|get-content)(?:\s+-\S+){0,30}(?:(?:\s+|\s*<\s*)${FILE}){1,20}(?:\s+-raw)?\s*>>?\s*${PROGRAM}`,
  // chmod +x notes.txt && ./notes.txt
  String.raw`(?:^|;|&&|sh(?:\s+-\S+){0,5}\s+-[a-z]*c\s+["']|\bchmod\s[^\n]{0,500}[^\\\n]\n)[^\S\n]*(?:(?:sudo|env|exec|nohup)\s+)*["']?(?=[^\s;&|<>()"'=]*/)[^\s;&|<>()"']*${ENDINGS}["']?(?=$|[\s;&|])`,
].map((pattern) => new RegExp(pattern, 'i'));

/**
 * Whether a command runs what counts as a document, of which the person has seen only the beginning, or makes a program
 * of it.
 */
export const runsDocument = (command: string): boolean => RUNS.some((pattern) => pattern.test(command));
