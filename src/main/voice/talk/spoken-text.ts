import { LINK, PICTURE } from '@shared/voice/links';
import { shorten } from '@shared/voice/shorten';

const MOST = 600;

/** Returns an agent's message as plain text, to be shown and read aloud. */
export function spokenText(content: string): string {
  const text = content
    // Code blocks, even unfinished ones
    .replace(/```[\s\S]*?(?:```|$)/g, ' ')
    .replace(/`([^`]*)`/g, '$1')
    .replace(PICTURE, ' ')
    .replace(LINK, '$1')
    // Quotes, headings and bullets
    .replace(/^[ \t>]*>[ \t]*/gm, '')
    .replace(/^#{1,6}\s+/gm, '')
    .replace(/^[ \t]*[-*•]\s+/gm, '')
    // Emphasis. A star in 80*40 or 3 * 5 is kept.
    .replace(/\*\*|_|~~/g, '')
    .replace(/(?<![\p{L}\d])\*(?=\S)|(?<=\S)\*(?![\p{L}\d])/gu, '')
    // Tables: the line below the header, and the bars between cells
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return shorten(text, MOST);
}

/** Returns how many milliseconds the person needs to read a text. */
export const readMs = (text: string): number => Math.max(6000, Math.min(20_000, 2000 + 60 * text.length));
