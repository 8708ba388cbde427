import { LINK, PICTURE } from '@shared/voice/links';

const MOST = 600;

/** An agent's message as it is shown and read aloud: without marks, and no longer than one wants to listen. */
export function spokenText(content: string, most = MOST): string {
  const text = content
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/`([^`]*)`/g, '$1')
    .replace(PICTURE, ' ')
    .replace(LINK, '$1')
    .replace(/^#{1,6}\s+/gm, '')
    .replace(/^[^\S\n]*[-*•]\s+/gm, '')
    .replace(/\*\*|__|~~|[*_]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
  if (text.length <= most) return text;
  const start = text.slice(0, most);
  const sentence = Math.max(...['. ', '! ', '? '].map((end) => start.lastIndexOf(end)));
  return sentence > most / 2 ? start.slice(0, sentence + 1) : `${start.trimEnd()} …`;
}

/** How long somebody needs to read it. */
export const readMs = (text: string): number => Math.max(6000, Math.min(20_000, 2000 + 60 * text.length));
