import { isDefaultImageName } from './file-names';

interface Clipboard {
  types: readonly string[];
  files: readonly Pick<File, 'name'>[];
  text: string;
}

const LONE_ADDRESS = /^(?:https?|file):\/\/\S+$/i;

/**
 * Office programs and browsers put a picture of the copied text beside the text: then the text is meant.
 * `ask`: the page sees nothing at all, but the system may hold copied files.
 */
export function classifyPaste({ types, files, text }: Clipboard): 'text' | 'files' | 'ask' {
  if (files.length === 0) return types.length === 0 ? 'ask' : 'text';
  const words = text.trim();
  // A file manager puts the names or paths of copied files beside them.
  const isNames = words
    .split(/[\r\n]+/)
    .every((line) => files.some(({ name }) => /[^/\\]*$/.exec(line)![0] === name));
  const meansText =
    words && !LONE_ADDRESS.test(words) && !isNames && files.every(({ name }) => isDefaultImageName(name));
  return meansText ? 'text' : 'files';
}
