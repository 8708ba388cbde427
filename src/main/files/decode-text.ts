/** The characters 0x80 to 0x9f of Windows-1252, which Latin-1 lacks. Node's own decoder confuses the two encodings. */
const WINDOWS_SIGNS = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ';

const count = (text: string, signs: RegExp) => text.match(signs)?.length ?? 0;

/** Returns the text of a file in UTF-8, UTF-16 or Windows-1252. Never throws on invalid bytes. */
export function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  try {
    // Valid UTF-8 may contain replacement characters that another program wrote: they are part of the text.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    // The text is damaged, cut within a character, or in another encoding.
  }
  const text = new TextDecoder().decode(bytes);
  // A few damaged characters don't mean that the text is in another encoding.
  if (count(text, /\ufffd/g) <= count(text, /[^\0-\x7f\ufffd]/g)) return text;
  return Buffer.from(bytes)
    .toString('latin1')
    .replace(/[\x80-\x9f]/g, (sign) => WINDOWS_SIGNS[sign.charCodeAt(0) - 0x80]!);
}
