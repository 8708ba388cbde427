/** A link's address, which may contain pairs of brackets. The pattern avoids backtracking if the end is missing. */
const ADDRESS = String.raw`\([^()]*(?:\([^()]*\)[^()]*)*\)`;

/** For messages that are read aloud: pictures are removed, and links are replaced by their text. */
export const PICTURE = new RegExp(String.raw`!\[[^[\]]*\]${ADDRESS}`, 'g');
export const LINK = new RegExp(String.raw`\[([^[\]]+)\]${ADDRESS}`, 'g');
