import { statSync } from 'node:fs';
import { isNetworkPath } from './real-path';

/** What people read and programs only show. Everything else may run one day, or tell a program what to run. */
const DOCUMENT =
  /\.(?:txt|text|md|markdown|rst|adoc|tex|bib|rtf|csv|tsv|log|json|jsonl|geojson|html?|css|scss|less|svg|srt|vtt|ics|vcf|eml|po)$/i;
const INSTRUCTIONS =
  /^(package|composer|deno|tasks|launch|settings|mcp|.*config.*)\.json$|^(cmakelists|.*requirements.*)\.txt$/i;
/** Programs look there by themselves: hidden folders, and the system's for apps. Cloud drives lie there too. */
const LOOKED_INTO = [
  /[\\/]\.[^\\/]+[\\/]/,
  /^\/Users\/[^/]+\/Library\/(?!Mobile Documents\/|CloudStorage\/)/i,
  /\\AppData\\(?!Local\\Temp\\)/i,
];

/** Whether this text, once written there, may run: then a card shows more of it. */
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
