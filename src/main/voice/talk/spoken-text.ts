import { shorten, spokenWords } from '@shared/voice/spoken-words';

const MOST = 600;

/** An agent's message as it is shown and read aloud. */
export const spokenText = (content: string): string => shorten(spokenWords(content), MOST);

/** How long somebody needs to read it. */
export const readMs = (text: string): number => Math.max(6000, Math.min(20_000, 2000 + 60 * text.length));
