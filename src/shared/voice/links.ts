/** Its own brackets come in pairs. Written so that a long text without an end is read only once. */
const ADDRESS = String.raw`\([^()]*(?:\([^()]*\)[^()]*)*\)`;

/** Of a message that is read aloud nobody wants to hear addresses: a link leaves its text, a picture nothing. */
export const PICTURE = new RegExp(String.raw`!\[[^[\]]*\]${ADDRESS}`, 'g');
export const LINK = new RegExp(String.raw`\[([^[\]]+)\]${ADDRESS}`, 'g');
