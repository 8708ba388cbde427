import type { ReactNode } from 'react';
import type { Message } from '@/store/records';

interface BodyCard {
  node: ReactNode;
  /** The message's text stands above the card; else the card says it all. */
  withText: boolean;
}

/** Gives a card for the messages that carry what it shows, and null for all others; it must never throw. */
export type BodyCardReader = (message: Message, view: { answeredInChat: boolean }) => BodyCard | null;

/**
 * What a message can carry in place of plain text. The first card that fits is shown; a message whose card is
 * missing here shows its text.
 */
const readers: BodyCardReader[] = [];

export const bodyCardOf: BodyCardReader = (message, view) => {
  for (const read of readers) {
    const card = read(message, view);
    if (card) return card;
  }
  return null;
};
