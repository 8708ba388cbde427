/*
 * Picks an icon for a file from its MIME type and, where that doesn't settle it, from the ending
 * of its name.
 */
import type { IconName } from '../icon-names';

const BY_EXTENSION: [RegExp, IconName][] = [
  [/\.(xlsx?|ods|csv|tsv|numbers)$/i, 'table'],
  [/\.(zip|gz|tar|7z|rar|dmg|pkg)$/i, 'box'],
  [/\.(glb|gltf|stl|obj|3mf|step)$/i, 'cube'],
  [/\.(js|ts|tsx|jsx|py|rb|go|rs|java|c|cpp|h|cs|php|sh|html|css|json|ya?ml|xml|sql|toml)$/i, 'code'],
  [/\.(pdf|docx?|odt|rtf|txt|md|pages|log)$/i, 'fileText'],
];

export function fileIcon(mime: string | null | undefined, name = ''): IconName {
  const type = mime ?? '';
  if (type.startsWith('image/')) return 'image';
  if (type.startsWith('video/')) return 'video';
  if (type.startsWith('audio/')) return 'waveform';
  // The ending outranks `text/`: `text/csv` named `a.csv` gives `table`, but without a known
  // ending `fileText`.
  return (
    BY_EXTENSION.find(([pattern]) => pattern.test(name))?.[1] ??
    (type.startsWith('text/') ? 'fileText' : 'file')
  );
}
