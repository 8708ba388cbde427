import type { Root } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';

// A single tilde stays text.
const extensions = [gfm({ singleTilde: false })];
const mdastExtensions = [gfmFromMarkdown()];

/** Most chat texts hold no markup at all; parsing is what costs, so these skip it. */
export function isPlainText(text: string): boolean {
  return (
    // Every line must begin with a letter: digits, dashes and blanks may begin a block.
    /^\p{L}[^\n]*(?:\n\p{L}[^\n]*)*$/u.test(text) &&
    !/[\\`*_[\]<>&|~\r\t\0]|[\w.+-]@|:\/\/|www\.| \n| $/i.test(text)
  );
}

export function parseMarkdown(text: string): Root {
  if (isPlainText(text)) {
    return { type: 'root', children: [{ type: 'paragraph', children: [{ type: 'text', value: text }] }] };
  }
  return fromMarkdown(text, { extensions, mdastExtensions });
}

/**
 * Cuts a text where one top-level block surely ends, so that a growing answer is parsed at its end only.
 * Wherever a cut could change the meaning (references, footnotes, raw HTML, nested fences) the text stays whole.
 */
export function splitBlocks(text: string): string[] {
  if (!text.includes('\n\n') || /\]:|\[\^|^ {0,3}<|\r/m.test(text)) return [text];
  const blocks: string[] = [];
  let start = 0;
  let fence = '';
  let blankBefore = false;
  for (let at = 0; at < text.length; ) {
    const newline = text.indexOf('\n', at);
    const end = newline < 0 ? text.length : newline;
    const line = text.slice(at, end);
    if (!fence && blankBefore && /^[\p{L}#`~|*_[("„“]/u.test(line) && !/^[*_+-](?:\s|$)/.test(line)) {
      blocks.push(text.slice(start, at).trimEnd());
      start = at;
    }
    const marker = /^(`{3,}|~{3,})/.exec(line)?.[1];
    if (!marker) {
      // A fence inside a list or a quote ends by other rules than the lines can tell.
      if (!fence && /^[\s>*+\-\d.)]+(?:```|~~~)/.test(line)) break;
    } else if (!fence) {
      // Inline code that begins a paragraph looks alike but has its end on the line.
      if (marker[0] === '~' || !line.slice(marker.length).includes('`')) fence = marker;
    } else if (marker.startsWith(fence) && line.slice(marker.length).trim() === '') fence = '';
    blankBefore = line.trim() === '';
    at = end + 1;
  }
  blocks.push(text.slice(start));
  return blocks;
}
