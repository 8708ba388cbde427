import { statSync } from 'node:fs';
import { isNetworkPath } from './real-path';

/** Documents that programs only display. Any other file may run later, or tell a program what to run. */
const DOCUMENT =
  /\.(?:txt|text|md|markdown|rst|adoc|tex|bib|rtf|csv|tsv|log|json|jsonl|geojson|html?|css|scss|less|svg|srt|vtt|ics|vcf|eml|po)$/i;
const INSTRUCTIONS =
  /^(package|composer|deno|tasks|launch|settings|mcp|.*config.*)\.json$|^(cmakelists|.*requirements.*)\.txt$/i;
/** Folders from which programs load files by themselves: hidden ones and those for app data, except cloud drives. */
const LOOKED_INTO = [
  /[\\/]\.[^\\/]+[\\/]/,
  /^\/Users\/[^/]+\/Library\/(?!Mobile Documents\/|CloudStorage\/)/i,
  /\\AppData\\(?!Local\\Temp\\)/i,
];

/** Whether a text written to this file may run later. If so, the approval card shows more of it. */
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
  // USB sticks and network drives mark every file as executable.
  if (isNetworkPath(path) || path.startsWith('/Volumes/')) return false;
  try {
    const { mode, nlink } = statSync(path);
    // A file with a second hard link may be a program under its other name.
    return (mode & 0o111) !== 0 || nlink > 1;
  } catch {
    return false;
  }
}
