import { isDefaultImageName } from './file-names';

interface Clipboard {
  types: readonly string[];
  files: readonly Pick<File, 'name'>[];
  text: string;
}

const LONE_ADDRESS = /^(?:https?|file):\/\/\S+$/i;

/**
 * Decides whether to paste text or files. Office programs and browsers add a picture to copied text, which is still
 * pasted as text. `ask` means that the page sees nothing, but the system's clipboard may contain files.
 */
export function classifyPaste({ types, files, text }: Clipboard): 'text' | 'files' | 'ask' {
  if (files.length === 0) return types.length === 0 ? 'ask' : 'text';
  const words = text.trim();
  // A file manager also adds the names or paths of copied files as text.
  const isNames = words
    .split(/[\r\n]+/)
    .every((line) => files.some(({ name }) => /[^/\\]*$/.exec(line)![0] === name));
  const meansText =
    words && !LONE_ADDRESS.test(words) && !isNames && files.every(({ name }) => isDefaultImageName(name));
  return meansText ? 'text' : 'files';
}
