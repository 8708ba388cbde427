import type { MessageMeta } from '@/lib/records/messages';

/** The speech service's names for the emotions with which it can say a sentence. */
const EMOTIONS = [
  'lustig',
  'wütend',
  'müde',
  'überrascht',
  'traurig',
  'flüsternd',
  'angeekelt',
  'betrunken',
] as const;
export type Emotion = (typeof EMOTIONS)[number];

const emotionOf = (word: unknown): Emotion | null => EMOTIONS.find((emotion) => emotion === word) ?? null;

/** Separates a text from the emotion that agents may write before it, as in `<müde> Guten Morgen`. */
export function parseEmotionTag(text: string): { emotion: Emotion | null; text: string } {
  const [tag, word] = /^\s*< *([a-zäöüß]+) *>\s*/i.exec(text) ?? [];
  const emotion = emotionOf(word?.toLowerCase());
  return { emotion, text: tag && emotion ? text.slice(tag.length) : text };
}

export const voiceEmotionOf = (meta: MessageMeta | null | undefined): Emotion | null =>
  emotionOf(meta?.voice_emotion);
