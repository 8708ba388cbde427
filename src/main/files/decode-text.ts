/** What Windows-1252 has from 0x80 to 0x9f, where Latin-1 has no signs; Node's own decoder mixes the two up. */
const WINDOWS_SIGNS = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ';

const count = (text: string, signs: RegExp) => text.match(signs)?.length ?? 0;

/** The text of a file, also of one that an older Windows program has written. Never fails on odd bytes. */
export function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  try {
    // Signs that were lost before, in another program, are part of the text.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    // Damaged, cut within a sign, or another encoding.
  }
  const text = new TextDecoder().decode(bytes);
  // A few damaged signs don't make it another encoding.
  if (count(text, /\ufffd/g) <= count(text, /[^\0-\x7f\ufffd]/g)) return text;
  return Buffer.from(bytes)
    .toString('latin1')
    .replace(/[\x80-\x9f]/g, (sign) => WINDOWS_SIGNS[sign.charCodeAt(0) - 0x80]!);
}
