import { LINK, PICTURE } from '@shared/voice/links';
import { shorten } from '@shared/voice/shorten';

const MOST = 600;

/** An agent's message as it is shown and read aloud. */
export function spokenText(content: string): string {
  const text = content
    // Code, which may have no end
    .replace(/```[\s\S]*?(?:```|$)/g, ' ')
    .replace(/`([^`]*)`/g, '$1')
    .replace(PICTURE, ' ')
    .replace(LINK, '$1')
    // Quotes, headings and bullets
    .replace(/^[ \t>]*>[ \t]*/gm, '')
    .replace(/^#{1,6}\s+/gm, '')
    .replace(/^[ \t]*[-*•]\s+/gm, '')
    // Marks around words. A star between letters or digits, as in 80*40, is no mark.
    .replace(/\*\*|_|~~/g, '')
    .replace(/(?<![\p{L}\d])\*|\*(?![\p{L}\d])/gu, '')
    // Tables: the line below the head, and bars
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return shorten(text, MOST);
}

/** How long somebody needs to read it. */
export const readMs = (text: string): number => Math.max(6000, Math.min(20_000, 2000 + 60 * text.length));
